#include "game/base/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterUpgradeController, RegisterMultiProjectTypeConfig, RegisterMultiProjectService,
    RegisterRemoteParametersController, RegisterPriceItem, RegisterTutorialStep;

void RegisterBaseTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterUpgradeController, RegisterMultiProjectTypeConfig, RegisterMultiProjectService,
              RegisterRemoteParametersController, RegisterPriceItem, RegisterTutorialStep});
}

}  // namespace Game
