/*
 * Gathers the registration functions of many component types into one list and hands it to
 * AddTypes under the name "Game". The functions are defined elsewhere, each beside its component,
 * so this code needs none of the components' headers.
 */
#include "game/world/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

// TypeSource is a function type, so these are declarations of functions, not variables. Each needs
// a definition in namespace Game that takes a TypeRegistry&, or linking fails.
TypeSource RegisterATMController, RegisterAnimRotation, RegisterAnimationMove, RegisterAudioPlayer,
    RegisterBlinker, RegisterCircling, RegisterCoreAudioWrapper, RegisterDestroyByDistance,
    RegisterDroppedMoney, RegisterDroppedRubin, RegisterDynamicActivator, RegisterDynamicResolution,
    RegisterEffectWrapper, RegisterExtinguishableFire, RegisterFootsteps, RegisterGunAim, RegisterGunShoot,
    RegisterKinematicRigidbodyController, RegisterMusic, RegisterPlacing, RegisterPoolWater,
    RegisterRandomChildActivator, RegisterTPCameraController, RegisterTPCharacterController,
    RegisterTestComponents, RegisterWading, RegisterWorldText;

void RegisterThingsTypes(TypeRegistry& types) {
    // A new component must be added here as well as above: a function that is only declared still
    // compiles, but its type isn't registered by this call.
    AddTypes(types, "Game",
             {RegisterATMController,
              RegisterAnimRotation,
              RegisterAnimationMove,
              RegisterAudioPlayer,
              RegisterBlinker,
              RegisterCircling,
              RegisterCoreAudioWrapper,
              RegisterDestroyByDistance,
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
              RegisterPlacing,
              RegisterPoolWater,
              RegisterRandomChildActivator,
              RegisterTPCameraController,
              RegisterTPCharacterController,
              RegisterTestComponents,
              RegisterWading,
              RegisterWorldText});
}

}  // namespace Game
