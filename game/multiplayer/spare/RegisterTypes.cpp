#include "game/multiplayer/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterBSystemDebug, RegisterChatSystem, RegisterLoadingScreen, RegisterPlayerMiniMapCircle,
    RegisterUIClickable, RegisterUIDraggableWindow, RegisterUIFadeImage, RegisterUIHUD, RegisterUIStuff,
    RegisterCustomInterestManagement, RegisterKillMessage, RegisterUIConfirmation;

void RegisterMultiplayerSpareTypes(TypeRegistry& types) {
    AddTypes(
        types, "Game",
        {RegisterBSystemDebug, RegisterChatSystem, RegisterLoadingScreen, RegisterPlayerMiniMapCircle,
         RegisterUIClickable, RegisterUIDraggableWindow, RegisterUIFadeImage, RegisterUIHUD, RegisterUIStuff,
         RegisterCustomInterestManagement, RegisterKillMessage, RegisterUIConfirmation});
}

}  // namespace Game
