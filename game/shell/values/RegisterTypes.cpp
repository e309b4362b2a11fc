#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterUpgradeController, RegisterMultiProjectTypeConfig;

void RegisterValuesTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterUpgradeController, RegisterMultiProjectTypeConfig});
}

}  // namespace Game
