#include "game/multiplayer/BSystemUI.h"

namespace Game {

void BSystemUI::Describe(TypeBuilder<BSystemUI>& type) {
    type.Field<&BSystemUI::content>().Method("SetActive", &BSystemUI::SetActive);
}

void RegisterBSystemUI(TypeRegistry& types) { AddComponent<BSystemUI>(types, "Game.BSystemUI"); }

}  // namespace Game
