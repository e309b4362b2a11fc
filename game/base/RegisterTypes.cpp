#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterUpgradeController, RegisterUpgradeEffects, RegisterMultiProjectTypeConfig,
    RegisterMultiProjectService, RegisterRemoteParametersController;

void RegisterBaseTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterUpgradeController, RegisterUpgradeEffects, RegisterMultiProjectTypeConfig,
              RegisterMultiProjectService, RegisterRemoteParametersController});
}

}  // namespace Game
