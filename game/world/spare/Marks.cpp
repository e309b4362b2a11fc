#include "game/world/spare/Marks.h"

#include "platform/core/TypeSource.h"

namespace Game {

void FirstPersonCamera::Describe(TypeBuilder<FirstPersonCamera>& type) {
    type.Field<&FirstPersonCamera::starterAssetInput>();
}

void RegisterMarks(TypeRegistry& types) {
    AddComponent<ExplosionRadius>(types, "Game.ExplosionRadius");
    AddComponent<RocketExplosion>(types, "Game.RocketExplosion");
    AddComponent<SFXPlayer>(types, "Game.SFXPlayer");
    AddComponent<MaterialIdentifier>(types, "Game.MaterialIdentifier");
    AddComponent<FirstPersonCamera>(types, "Game.FirstPersonCamera");
    AddComponent<MobileDisableAutoSwitchControls>(types, "Game.MobileDisableAutoSwitchControls");
}

}  // namespace Game
