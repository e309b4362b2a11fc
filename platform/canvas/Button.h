#pragma once

#include "platform/canvas/Control.h"
#include "platform/scene/AuthoredCalls.h"

namespace platform {

/// A button on a canvas. A click or a tap runs its calls and raises `Clicked`.
class Button : public Control, public ClickHandler, public SubmitHandler {
public:
    static void Describe(TypeBuilder<Button>& type);

    AuthoredCalls calls;  ///< set up in the scene file; they run before Clicked
    Signal<> Clicked;
    /// Raised after the `Clicked` of any button, for example to play the same sound for all of them.
    static inline Signal<> AnyClicked;

    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override { Click(); }

private:
    void Click();
};

}  // namespace platform
