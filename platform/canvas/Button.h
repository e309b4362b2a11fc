#pragma once

#include "platform/canvas/Control.h"
#include "platform/scene/AuthoredCalls.h"

namespace platform {

/// Something to press.
class Button : public Control, public ClickHandler, public SubmitHandler {
public:
    static void Describe(TypeBuilder<Button>& type);

    AuthoredCalls calls;  ///< run first
    Signal<> Clicked;
    static inline Signal<> AnyClicked;  ///< after the own calls of whichever it was: all of them sound alike

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override { Click(); }

private:
    void Click();
};

}  // namespace platform
