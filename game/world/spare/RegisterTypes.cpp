#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterAdjustTimeScale, RegisterAnimationScale, RegisterBotRelocate, RegisterCameraAvoidance,
    RegisterCameraHelpers, RegisterCarNameInfo, RegisterCenterOfMass, RegisterClampSpeed, RegisterDeathScreen,
    RegisterDemoScript, RegisterDensityController, RegisterDestroyAfter, RegisterDisableAfter,
    RegisterExperienceManager, RegisterFakeWheel, RegisterParticleMenu, RegisterPlayerAIWrapper,
    RegisterPlayerAiSensor, RegisterPlayerSpawnPoint, RegisterProximityActivate, RegisterRampAsset,
    RegisterRandomVariation, RegisterScaleButton, RegisterSimpleCharacterMotor, RegisterSkinnedSurfaceScatter,
    RegisterSpawnEffect, RegisterUIButton, RegisterUpgradeEffects, RegisterVehicleWheel,
    RegisterDisableOnChineseBuild, RegisterMarks, RegisterPlayAudioTest, RegisterSetLayer, RegisterGunEcho;

void RegisterWorldSpareTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterAdjustTimeScale,
              RegisterAnimationScale,
              RegisterBotRelocate,
              RegisterCameraAvoidance,
              RegisterCameraHelpers,
              RegisterCarNameInfo,
              RegisterCenterOfMass,
              RegisterClampSpeed,
              RegisterDeathScreen,
              RegisterDemoScript,
              RegisterDensityController,
              RegisterDestroyAfter,
              RegisterDisableAfter,
              RegisterExperienceManager,
              RegisterFakeWheel,
              RegisterParticleMenu,
              RegisterPlayerAIWrapper,
              RegisterPlayerAiSensor,
              RegisterPlayerSpawnPoint,
              RegisterProximityActivate,
              RegisterRampAsset,
              RegisterRandomVariation,
              RegisterScaleButton,
              RegisterSimpleCharacterMotor,
              RegisterSkinnedSurfaceScatter,
              RegisterSpawnEffect,
              RegisterUIButton,
              RegisterUpgradeEffects,
              RegisterVehicleWheel,
              RegisterDisableOnChineseBuild,
              RegisterMarks,
              RegisterPlayAudioTest,
              RegisterSetLayer,
              RegisterGunEcho});
}

}  // namespace Game
