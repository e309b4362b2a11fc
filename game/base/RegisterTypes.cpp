#include "game/base/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterUpgradeController, RegisterUpgradeEffects, RegisterMultiProjectTypeConfig,
    RegisterMultiProjectService, RegisterRemoteParametersController, RegisterPriceItem, RegisterTutorialStep;

void RegisterBaseTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterUpgradeController, RegisterUpgradeEffects, RegisterMultiProjectTypeConfig,
              RegisterMultiProjectService, RegisterRemoteParametersController, RegisterPriceItem,
              RegisterTutorialStep});
}

}  // namespace Game
