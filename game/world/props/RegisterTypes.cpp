#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterDroppedMoney, RegisterDroppedRubin, RegisterDynamicActivator, RegisterDestroyByDistance,
    RegisterDestroyAfter, RegisterDisableAfter, RegisterAnimationMove, RegisterAnimationScale,
    RegisterAnimRotation, RegisterCenterOfMass, RegisterClampSpeed, RegisterPlayerSpawnPoint,
    RegisterAudioPlayer, RegisterDensityController, RegisterSpawnEffect, RegisterAdjustTimeScale,
    RegisterParticleMenu, RegisterProximityActivate, RegisterRampAsset, RegisterCircling, RegisterBlinker;

void RegisterPropsTypes(TypeRegistry& types) {
    AddTypes(types, "Game", {RegisterDroppedMoney,      RegisterDroppedRubin,      RegisterDynamicActivator,
                             RegisterDestroyByDistance, RegisterDestroyAfter,      RegisterDisableAfter,
                             RegisterAnimationMove,     RegisterAnimationScale,    RegisterAnimRotation,
                             RegisterCenterOfMass,      RegisterClampSpeed,        RegisterPlayerSpawnPoint,
                             RegisterAudioPlayer,       RegisterDensityController, RegisterSpawnEffect,
                             RegisterAdjustTimeScale,   RegisterParticleMenu,      RegisterProximityActivate,
                             RegisterRampAsset,         RegisterCircling,          RegisterBlinker});
}

}  // namespace Game
