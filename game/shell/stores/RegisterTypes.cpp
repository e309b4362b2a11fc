#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterAchievementsWindow, RegisterCarStoreWindow, RegisterGunStoreWindow,
    RegisterCharactersController;

void RegisterStoresTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterAchievementsWindow, RegisterCarStoreWindow, RegisterGunStoreWindow,
              RegisterCharactersController});
}

}  // namespace Game
