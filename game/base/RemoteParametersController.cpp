/*
 * Registers the component under its full name and exposes GetRemoteParameters() by name; the
 * densities are static and aren't described as fields.
 */
#include "game/base/RemoteParametersController.h"

namespace Game {

void RemoteParametersController::Describe(TypeBuilder<RemoteParametersController>& type) {
    type.Method("GetRemoteParameters", &RemoteParametersController::GetRemoteParameters);
}

void RegisterRemoteParametersController(TypeRegistry& types) {
    AddComponent<RemoteParametersController>(types, "Game.RemoteParametersController");
}

}  // namespace Game
