#include "game/shell/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterGameplayUserInterface, RegisterGameplayWindow, RegisterHideIndicatorZone,
    RegisterIndicatorHintArrow, RegisterKestrowManager, RegisterMiniMapModule, RegisterShowIndicator,
    RegisterSteeringArrowsTutorial, RegisterTutorialActivator, RegisterTutorialGangster,
    RegisterTutorialManager;

void RegisterHudTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterGameplayUserInterface, RegisterGameplayWindow, RegisterHideIndicatorZone,
              RegisterIndicatorHintArrow, RegisterKestrowManager, RegisterMiniMapModule,
              RegisterShowIndicator, RegisterSteeringArrowsTutorial, RegisterTutorialActivator,
              RegisterTutorialGangster, RegisterTutorialManager});
}

}  // namespace Game
