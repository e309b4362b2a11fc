#include "game/base/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterUpgradeController, RegisterMultiProjectTypeConfig, RegisterMultiProjectService,
    RegisterRemoteParametersController, RegisterPriceItem, RegisterTutorialStep, RegisterOwnProgress;

void RegisterBaseTypes(TypeRegistry& types) {
    AddTypes(
        types, "Game",
        {RegisterUpgradeController, RegisterMultiProjectTypeConfig, RegisterMultiProjectService,
         RegisterRemoteParametersController, RegisterPriceItem, RegisterTutorialStep, RegisterOwnProgress});
}

}  // namespace Game
