#pragma once

#include "platform/elements/Worded.h"

namespace platform::Elements {

/// Something to press.
class Button : public Worded {
public:
    explicit Button(std::string text = "", std::string look = "Button")
        : Worded(std::move(look), std::move(text)) {}

    void Click();  ///< as a player does: nothing while it is disabled
    Signal<> Clicked;

    void Dismantle() override;

protected:
    void Connect(SceneObject& body) override;
};

}  // namespace platform::Elements
