#include "game/shell/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterResourcesHUD, RegisterStoreWindow;

void RegisterValuesTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterResourcesHUD, RegisterStoreWindow});
}

}  // namespace Game
