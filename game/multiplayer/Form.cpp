#include "game/multiplayer/Form.h"

#include <algorithm>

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
    auto was = std::exchange(isInFront, window && window->IsFocused() && window->IsVisible());
    if (!isInFront) return;
    if (!was) return ChooseNext();  // the keys of this frame were meant for another window
    if (Veltrane::UI::IsGameCovered()) return;
    if (Input::Current().WentDown(Key::Tab)) ChooseNext();
    if (Input::Current().WentDown(Key::Enter) && send) send->OnSubmit();
}

void Form::ChooseNext() {
    auto fields = Owner().FindAllBelow<InputField>();
    if (fields.empty()) return;
    auto chosen = std::ranges::find_if(fields, &InputField::IsSelected);
    auto isLast = chosen == fields.end() || chosen + 1 == fields.end();
    (isLast ? fields.front() : chosen[1])->ActivateInputField();
}

void RegisterForm(TypeRegistry& types) { AddComponent<Form>(types, "Game.Form"); }

}  // namespace Game
