#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterDroppedRubin, RegisterDynamicActivator, RegisterDestroyByDistance, RegisterDestroyAfter,
    RegisterDisableAfter, RegisterAnimationMove, RegisterAnimationScale, RegisterAnimRotation,
    RegisterCenterOfMass, RegisterClampSpeed, RegisterPlayerSpawnPoint, RegisterAudioPlayer,
    RegisterDensityController, RegisterSpawnEffect, RegisterAdjustTimeScale, RegisterParticleMenu,
    RegisterProximityActivate, RegisterRampAsset;

void RegisterPropsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterDroppedRubin, RegisterDynamicActivator, RegisterDestroyByDistance, RegisterDestroyAfter,
              RegisterDisableAfter, RegisterAnimationMove, RegisterAnimationScale, RegisterAnimRotation,
              RegisterCenterOfMass, RegisterClampSpeed, RegisterPlayerSpawnPoint, RegisterAudioPlayer,
              RegisterDensityController, RegisterSpawnEffect, RegisterAdjustTimeScale, RegisterParticleMenu,
              RegisterProximityActivate, RegisterRampAsset});
}

}  // namespace Game
