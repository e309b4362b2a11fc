#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// A field with a list of texts, which opens on a click. The player chooses one of them.
class DropDown : public Element {
public:
    explicit DropDown(std::string text = "", std::vector<std::string> choices = {})
        : Element("DropDown"), text(std::move(text)), choices(std::move(choices)) {}

    const std::string& Text() const { return text; }
    const std::vector<std::string>& Choices() const { return choices; }
    size_t Index() const { return index; }
    std::string Value() const { return index < choices.size() ? choices[index] : ""; }
    void Choose(size_t newIndex);  ///< raises ValueChanged after a change; ignores an invalid index
    Signal<const std::string&> ValueChanged;

    void DisconnectAll() override;

protected:
    void Connect(SceneObject& body) override;
    void Renew(SceneObject& body) override;

private:
    std::string text;
    std::vector<std::string> choices;
    size_t index = 0;
};

}  // namespace platform::Elements
