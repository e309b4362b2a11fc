#pragma once

#include "platform/elements/Element.h"

namespace platform::Elements {

/// Something to press.
class Button : public Element {
public:
    explicit Button(std::string text = "", std::string look = "Button")
        : Element(std::move(look)), text(std::move(text)) {}

    const std::string& Text() const { return text; }
    void SetText(std::string value);
    void SetFontSize(int value);  ///< in place of its look's

    void Click();  ///< as a player does: nothing while it is disabled
    Signal<> Clicked;

    void Dismantle() override;

protected:
    void Connect(SceneObject& body) override;
    void Renew(SceneObject& body) override;

private:
    std::string text;
    int fontSize = 0;
};

}  // namespace platform::Elements
