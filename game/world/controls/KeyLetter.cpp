#include "game/world/controls/KeyLetter.h"

#include <algorithm>

#include "game/base/Show.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/IsInReach.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/TypeSource.h"
#include "sdk/ui/KeyChoice.h"

namespace Game {

void KeyLetter::Describe(TypeBuilder<KeyLetter>& type) {
    type.Field<&KeyLetter::letter>().Field<&KeyLetter::key>();
}

void KeyLetter::OnEnable() {
    if (letter && !key.empty()) letter->FindBelow<TextBox>(true)->SetText(key);
    SetActive(letter, areLettersShown);
}

/// The back key is no sign of a keyboard: phones have it, too.
void KeyLetter::NoticeKeyboard() {
    auto& input = Input::Current();
    auto isOfKeyboard = [](auto& event) { return event.key != Key::None && event.key != Key::Back; };
    auto isFinger = [](auto& pointer) { return pointer.id != Pointer::MouseId; };
    if (std::ranges::any_of(input.KeyEvents(), isOfKeyboard)) {
        areLettersShown = true;
        Veltrane::UI::KeyChoice::NoticeKeys();
    }
    // Some systems report a finger as a mouse. Such a mouse moves only while its button is pressed.
    if (input.MouseMoved() != Vector2() && input.Pointers().empty()) areLettersShown = true;
    if (std::ranges::any_of(input.Pointers(), isFinger)) areLettersShown = false;
}

void KeyLetter::OnFrame() {
    // KeyboardControls calls this, too, but scenes that only have windows don't contain that component.
    NoticeKeyboard();
    SetActive(letter, areLettersShown);
    if (key.empty() || !Input::Current().WentDown(static_cast<Key>(int(Key::A) + key[0] - 'A'))) return;
    auto button = Owner().FindUpward<Button>();
    if (IsInReach(button)) button->OnSubmit();
}

void RegisterKeyLetter(TypeRegistry& types) { AddComponent<KeyLetter>(types, "Game.KeyLetter"); }

}  // namespace Game
