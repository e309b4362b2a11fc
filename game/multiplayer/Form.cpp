#include "game/multiplayer/Form.h"

#include <algorithm>

#include "game/base/Show.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"
#include "sdk/controls/InputField.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/ui/FocusableWindow.h"

namespace Game {

using Veltrane::UI::InputField;

void Form::Describe(TypeBuilder<Form>& type) { type.Field<&Form::send>(); }

void Form::OnFrame() {
    auto window = Owner().FindUpward<Veltrane::UI::FocusableWindow>();
    auto isFocused = window && window->IsFocused() && window->IsVisible();
    if (!isFocused) isInFront = false;
    if (!isFocused || Veltrane::UI::IsGameCovered()) return;
    // The keys of the first frame were meant for another window.
    if (!std::exchange(isInFront, true)) return Choose(0);
    if (Input::Current().WentDown(Key::Tab)) Choose(1);
    if (!send) return;
    // When nobody types, Enter presses the control that KeyChoice marks.
    auto isSending = Veltrane::UI::IsTyping();
    SetActive(send->Owner().FindChild("Enter"), isSending);
    if (isSending && Input::Current().WentDown(Key::Enter)) send->OnSubmit();
}

/// Lets the player type into the selected field (step 0) or the one after it (step 1). If no field is
/// selected, he types into the first one.
void Form::Choose(size_t step) {
    auto fields = Owner().FindAllBelow<InputField>();
    if (fields.empty()) return;
    auto chosen = std::ranges::find_if(fields, &InputField::IsSelected);
    auto isKnown = chosen != fields.end();
    auto next = isKnown ? static_cast<size_t>(chosen - fields.begin()) + step : 0;
    fields[next % fields.size()]->ActivateInputField();
}

void RegisterForm(TypeRegistry& types) { AddComponent<Form>(types, "Game.Form"); }

}  // namespace Game
