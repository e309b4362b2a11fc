#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterGameplayWindow, RegisterHideIndicatorZone, RegisterIndicatorHintArrow,
    RegisterKestrowManager, RegisterSteeringArrowsTutorial, RegisterTutorialActivator,
    RegisterTutorialManager;

void RegisterHudTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterGameplayWindow, RegisterHideIndicatorZone, RegisterIndicatorHintArrow,
              RegisterKestrowManager, RegisterSteeringArrowsTutorial, RegisterTutorialActivator,
              RegisterTutorialManager});
}

}  // namespace Game
