#include "game/shell/hud/SteeringArrowsTutorial.h"

#include "game/base/FindWindow.h"
#include "game/base/Show.h"
#include "game/shell/hud/GameplayWindow.h"

namespace Game {

void SteeringArrowsTutorial::Describe(TypeBuilder<SteeringArrowsTutorial>& type) {
    type.Field<&SteeringArrowsTutorial::arrowsHandTutorial>().Method("HideArrows",
                                                                     &SteeringArrowsTutorial::HideArrows);
}

void SteeringArrowsTutorial::OnFrame() {
    auto window = ShowSteeringArrowsTutorial ? FindWindow<GameplayWindow>() : nullptr;
    SetAllActive(arrowsHandTutorial, window && !window->upgradeButtonState);
}

void SteeringArrowsTutorial::HideArrows() {
    ShowSteeringArrowsTutorial = false;
    SetAllActive(arrowsHandTutorial, false);
}

void RegisterSteeringArrowsTutorial(TypeRegistry& types) {
    AddComponent<SteeringArrowsTutorial>(types, "Game.SteeringArrowsTutorial");
}

}  // namespace Game
