#pragma once

#include "platform/elements/Worded.h"

namespace platform::Elements {

/// A button with a text.
class Button : public Worded {
public:
    explicit Button(std::string text = "", std::string look = "Button")
        : Worded(std::move(look), std::move(text)) {}

    void Click();  ///< does the same as a click of the player; nothing while disabled
    Signal<> Clicked;

    void Dismantle() override;

protected:
    void Connect(SceneObject& body) override;
};

}  // namespace platform::Elements
