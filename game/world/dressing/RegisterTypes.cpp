#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterEffectWrapper, RegisterFootsteps, RegisterATMController, RegisterWorldText, RegisterGunAim,
    RegisterGunShoot, RegisterExtinguishableFire, RegisterTestComponents, RegisterDynamicResolution,
    RegisterPoolWater, RegisterCoreAudioWrapper, RegisterTPCameraController, RegisterTPCharacterController,
    RegisterSimpleCharacterMotor, RegisterDemoScript, RegisterRandomVariation,
    RegisterKinematicRigidbodyController, RegisterScaleButton, RegisterPlacing, RegisterSkinnedSurfaceScatter,
    RegisterMusic, RegisterWading;

void RegisterDressingTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterEffectWrapper,
              RegisterFootsteps,
              RegisterATMController,
              RegisterWorldText,
              RegisterGunAim,
              RegisterGunShoot,
              RegisterExtinguishableFire,
              RegisterTestComponents,
              RegisterDynamicResolution,
              RegisterPoolWater,
              RegisterCoreAudioWrapper,
              RegisterTPCameraController,
              RegisterTPCharacterController,
              RegisterSimpleCharacterMotor,
              RegisterDemoScript,
              RegisterRandomVariation,
              RegisterKinematicRigidbodyController,
              RegisterScaleButton,
              RegisterPlacing,
              RegisterSkinnedSurfaceScatter,
              RegisterMusic,
              RegisterWading});
}

}  // namespace Game
