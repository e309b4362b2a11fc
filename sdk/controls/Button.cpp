/*
 * Turns clicks and submits into one press, which runs the configured actions, then OnClick() with
 * its signal and the tracking report, then the static AnyClicked signal. After a submit, the
 * button also looks pressed for the duration of its fade.
 */
#include "sdk/controls/Button.h"

#include "platform/canvas/Button.h"
#include "platform/core/TypeRegistry.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Veltrane::UI {

void Button::Describe(TypeBuilder<Button>& type) {
    type.Field<&Button::trackingId>().Field<&Button::events>();
}

void Button::OnPointerClick(platform::PointerEvent& event) {
    Selectable::OnPointerClick(event);
    if (event.button == platform::PointerButton::Primary) Press();
}

void Button::Press() {
    if (!Reacts()) return;
    RunLogged([this] { events.Execute(); }, ListenerError);
    OnClick();
    platform::Button::AnyClicked.Raise();
}

void Button::OnClick() {
    Click.RaiseLogged(ListenerError, *this);
    if (trackingId.empty()) return;
    if (auto handler = dynamic_cast<IButtonWasClickedMethodHandler*>(Core::UI.Get())) {
        handler->ButtonWasClicked(trackingId);
    }
}

void Button::OnSubmit() {
    Press();
    // The actions or listeners may have disabled the button during Press(), so ask again before
    // showing it as pressed.
    if (!Reacts()) return;
    Show(State::Pressed, fadeTime);
    StartRoutine(FinishSubmit(*this));
}

Routine Button::FinishSubmit(Button& button) {
    auto duration = button.fadeTime;
    for (float passed = 0; passed < duration;) {
        // Unscaled time lets the fade end even while scaled time stands still.
        passed += button.World().Time().UnscaledDelta();
        co_yield NextFrame();
    }
    button.ShowState(button.fadeTime);
}

void RegisterButton(TypeRegistry& types) { AddComponent<Button, Selectable>(types, "Veltrane.UI.Button"); }

}  // namespace Veltrane::UI
