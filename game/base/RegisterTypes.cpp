/*
 * Collects the registration functions of this folder's types into one call, under the name "Game".
 */
#include "game/base/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

// TypeSource is a function type, so these are declarations. A new function must be added here and
// to the list below.
TypeSource RegisterMultiProjectTypeConfig, RegisterMultiProjectService, RegisterRemoteParametersController,
    RegisterTutorialStep, RegisterOwnProgress;

void RegisterBaseTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterMultiProjectTypeConfig, RegisterMultiProjectService, RegisterRemoteParametersController,
              RegisterTutorialStep, RegisterOwnProgress});
}

}  // namespace Game
