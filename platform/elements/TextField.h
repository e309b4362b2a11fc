#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// A field in which the player writes a line of text.
class TextField : public Element {
public:
    explicit TextField(std::string label = "", std::string text = "")
        : Element("TextField"), label(std::move(label)), text(std::move(text)) {}

    const std::string& Label() const { return label; }
    const std::string& Text() const { return text; }
    void SetText(std::string value);  ///< raises TextChanged if the text has changed
    Signal<const std::string&> TextChanged;

    void DisconnectAll() override;

protected:
    void Connect(SceneObject& body) override;
    void Renew(SceneObject& body) override;

private:
    std::string label, text;
};

}  // namespace platform::Elements
