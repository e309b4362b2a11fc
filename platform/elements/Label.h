#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// A text, as high as its lines.
class Label : public Element {
public:
    explicit Label(std::string text = "", std::string look = "Label")
        : Element(std::move(look)), text(std::move(text)) {}

    const std::string& Text() const { return text; }
    void SetText(std::string value);
    void SetFontSize(int value);  ///< in place of its look's

protected:
    void Renew(SceneObject& body) override;

private:
    std::string text;
    int fontSize = 0;
};

}  // namespace platform::Elements
