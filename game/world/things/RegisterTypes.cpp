#include "game/world/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterATMController, RegisterAdjustTimeScale, RegisterAnimRotation, RegisterAnimationMove,
    RegisterAnimationScale, RegisterAudioPlayer, RegisterBlinker, RegisterCenterOfMass, RegisterCircling,
    RegisterClampSpeed, RegisterCoreAudioWrapper, RegisterDemoScript, RegisterDensityController,
    RegisterDestroyAfter, RegisterDestroyByDistance, RegisterDisableAfter, RegisterDroppedMoney,
    RegisterDroppedRubin, RegisterDynamicActivator, RegisterDynamicResolution, RegisterEffectWrapper,
    RegisterExtinguishableFire, RegisterFootsteps, RegisterGunAim, RegisterGunShoot,
    RegisterKinematicRigidbodyController, RegisterMusic, RegisterParticleMenu, RegisterPlacing,
    RegisterPlayerSpawnPoint, RegisterPoolWater, RegisterProximityActivate, RegisterRampAsset,
    RegisterRandomVariation, RegisterScaleButton, RegisterSimpleCharacterMotor, RegisterSkinnedSurfaceScatter,
    RegisterSpawnEffect, RegisterTPCameraController, RegisterTPCharacterController, RegisterTestComponents,
    RegisterWading, RegisterWorldText;

void RegisterThingsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterATMController,
              RegisterAdjustTimeScale,
              RegisterAnimRotation,
              RegisterAnimationMove,
              RegisterAnimationScale,
              RegisterAudioPlayer,
              RegisterBlinker,
              RegisterCenterOfMass,
              RegisterCircling,
              RegisterClampSpeed,
              RegisterCoreAudioWrapper,
              RegisterDemoScript,
              RegisterDensityController,
              RegisterDestroyAfter,
              RegisterDestroyByDistance,
              RegisterDisableAfter,
              RegisterDroppedMoney,
              RegisterDroppedRubin,
              RegisterDynamicActivator,
              RegisterDynamicResolution,
              RegisterEffectWrapper,
              RegisterExtinguishableFire,
              RegisterFootsteps,
              RegisterGunAim,
              RegisterGunShoot,
              RegisterKinematicRigidbodyController,
              RegisterMusic,
              RegisterParticleMenu,
              RegisterPlacing,
              RegisterPlayerSpawnPoint,
              RegisterPoolWater,
              RegisterProximityActivate,
              RegisterRampAsset,
              RegisterRandomVariation,
              RegisterScaleButton,
              RegisterSimpleCharacterMotor,
              RegisterSkinnedSurfaceScatter,
              RegisterSpawnEffect,
              RegisterTPCameraController,
              RegisterTPCharacterController,
              RegisterTestComponents,
              RegisterWading,
              RegisterWorldText});
}

}  // namespace Game
