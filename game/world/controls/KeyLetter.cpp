#include "game/world/controls/KeyLetter.h"

#include "platform/core/TypeSource.h"

namespace Game {

void KeyLetter::Describe(TypeBuilder<KeyLetter>& type) { type.Field<&KeyLetter::letter>(); }

void KeyLetter::OnFrame() {
    if (letter) letter->SetActive(isKeyboardInUse);
}

void RegisterKeyLetter(TypeRegistry& types) { AddComponent<KeyLetter>(types, "Game.KeyLetter"); }

}  // namespace Game
