#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterAchievementsWindow, RegisterCarStoreWindow;

void RegisterStoresTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterAchievementsWindow, RegisterCarStoreWindow});
}

}  // namespace Game
