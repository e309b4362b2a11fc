#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPlayer, RegisterCharactersController, RegisterHealth, RegisterFace, RegisterAimRig,
    RegisterPoseFade, RegisterMMAModule, RegisterThirdPersonController, RegisterFollowTransform,
    RegisterManageTPController, RegisterBasicRigidBodyPush, RegisterPlayerInputState,
    RegisterPlayerNutritionModule, RegisterRandomVector;

void RegisterPeopleTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterPlayer, RegisterCharactersController, RegisterHealth, RegisterFace, RegisterAimRig,
              RegisterPoseFade, RegisterMMAModule, RegisterThirdPersonController, RegisterFollowTransform,
              RegisterManageTPController, RegisterBasicRigidBodyPush, RegisterPlayerInputState,
              RegisterPlayerNutritionModule, RegisterRandomVector});
}

}  // namespace Game
