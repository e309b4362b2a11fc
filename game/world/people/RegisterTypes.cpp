#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPlayer, RegisterHealth, RegisterFace, RegisterAimRig, RegisterPoseFade, RegisterWeapon,
    RegisterWeaponsController, RegisterProjectile, RegisterNetworkRocket, RegisterExplosiveObject,
    RegisterShotEffects, RegisterMMAModule, RegisterThirdPersonController, RegisterFollowTransform,
    RegisterManageTPController, RegisterBasicRigidBodyPush, RegisterPlayerInputState,
    RegisterExperienceManager, RegisterPlayerNutritionModule, RegisterDeathScreen, RegisterRandomVector;

void RegisterPeopleTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterPlayer,
              RegisterHealth,
              RegisterFace,
              RegisterAimRig,
              RegisterPoseFade,
              RegisterWeapon,
              RegisterWeaponsController,
              RegisterProjectile,
              RegisterNetworkRocket,
              RegisterExplosiveObject,
              RegisterShotEffects,
              RegisterMMAModule,
              RegisterThirdPersonController,
              RegisterFollowTransform,
              RegisterManageTPController,
              RegisterBasicRigidBodyPush,
              RegisterPlayerInputState,
              RegisterExperienceManager,
              RegisterPlayerNutritionModule,
              RegisterDeathScreen,
              RegisterRandomVector});
}

}  // namespace Game
