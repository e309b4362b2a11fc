#pragma once

#include "platform/elements/TextElement.h"

namespace platform::Elements {

class Button : public TextElement {
public:
    explicit Button(std::string text = "", std::string templateName = "Button")
        : TextElement(std::move(templateName), std::move(text)) {}

    void Click();  ///< acts like a click of the player; has no effect while disabled
    Signal<> Clicked;

    void DisconnectAll() override;

protected:
    void Connect(SceneObject& body) override;
};

}  // namespace platform::Elements
