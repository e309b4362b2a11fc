#include "game/world/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterBotRelocate, RegisterPlayerAIWrapper, RegisterPlayerAiSensor, RegisterCameraAvoidance,
    RegisterCameraHelpers, RegisterColliderButton, RegisterUIButton, RegisterDeathScreen,
    RegisterExperienceManager, RegisterExplosiveObject, RegisterCarNameInfo, RegisterFakeWheel,
    RegisterVehicleWheel, RegisterAdjustTimeScale, RegisterAnimationMove, RegisterAnimationScale,
    RegisterCenterOfMass, RegisterClampSpeed, RegisterDemoScript, RegisterDensityController,
    RegisterDestroyAfter, RegisterDisableAfter, RegisterParticleMenu, RegisterPlayerSpawnPoint,
    RegisterProximityActivate, RegisterRampAsset, RegisterRandomVariation, RegisterScaleButton,
    RegisterSimpleCharacterMotor, RegisterSkinnedSurfaceScatter, RegisterSpawnEffect, RegisterUpgradeEffects;

void RegisterWorldSpareTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterBotRelocate,
              RegisterPlayerAIWrapper,
              RegisterPlayerAiSensor,
              RegisterCameraAvoidance,
              RegisterCameraHelpers,
              RegisterColliderButton,
              RegisterUIButton,
              RegisterDeathScreen,
              RegisterExperienceManager,
              RegisterExplosiveObject,
              RegisterCarNameInfo,
              RegisterFakeWheel,
              RegisterVehicleWheel,
              RegisterAdjustTimeScale,
              RegisterAnimationMove,
              RegisterAnimationScale,
              RegisterCenterOfMass,
              RegisterClampSpeed,
              RegisterDemoScript,
              RegisterDensityController,
              RegisterDestroyAfter,
              RegisterDisableAfter,
              RegisterParticleMenu,
              RegisterPlayerSpawnPoint,
              RegisterProximityActivate,
              RegisterRampAsset,
              RegisterRandomVariation,
              RegisterScaleButton,
              RegisterSimpleCharacterMotor,
              RegisterSkinnedSurfaceScatter,
              RegisterSpawnEffect,
              RegisterUpgradeEffects});
}

}  // namespace Game
