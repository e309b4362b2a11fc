#include "game/multiplayer/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterChatSystem, RegisterLoadingScreen, RegisterPlayerMiniMapCircle, RegisterUIDraggableWindow,
    RegisterUIFadeImage, RegisterUIHUD, RegisterUIStuff;

void RegisterMultiplayerSpareTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterChatSystem, RegisterLoadingScreen, RegisterPlayerMiniMapCircle,
              RegisterUIDraggableWindow, RegisterUIFadeImage, RegisterUIHUD, RegisterUIStuff});
}

}  // namespace Game
