#include "game/world/people/PlayerInputState.h"

#include "platform/core/TypeSource.h"

namespace Game {

void FirstPersonCamera::Describe(TypeBuilder<FirstPersonCamera>& type) {
    type.Field<&FirstPersonCamera::starterAssetInput>();
}

void RegisterPlayerInputState(TypeRegistry& types) {
    AddComponent<PlayerInputState>(types, "Game.PlayerInputState");
    AddComponent<FirstPersonCamera>(types, "Game.FirstPersonCamera");
    AddComponent<MobileDisableAutoSwitchControls>(types, "Game.MobileDisableAutoSwitchControls");
}

}  // namespace Game
