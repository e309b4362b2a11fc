#include "game/world/controls/KeyLetter.h"

#include "game/base/IsInReach.h"
#include "game/base/Show.h"
#include "platform/canvas/Button.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/TypeSource.h"

namespace Game {

void KeyLetter::Describe(TypeBuilder<KeyLetter>& type) {
    type.Field<&KeyLetter::letter>().Field<&KeyLetter::key>();
}

void KeyLetter::OnEnable() {
    if (letter && !key.empty()) letter->FindBelow<TextBox>(true)->SetText(key);
    SetActive(letter, isKeyboardInUse);
}

void KeyLetter::OnFrame() {
    SetActive(letter, isKeyboardInUse);
    if (key.empty() || !Input::Current().WentDown(static_cast<Key>(int(Key::A) + key[0] - 'A'))) return;
    auto button = Owner().FindUpward<Button>();
    if (IsInReach(button)) button->OnSubmit();
}

void RegisterKeyLetter(TypeRegistry& types) { AddComponent<KeyLetter>(types, "Game.KeyLetter"); }

}  // namespace Game
