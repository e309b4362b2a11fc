#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterAnimRotation, RegisterAnimationMove, RegisterBlinker, RegisterCircling,
    RegisterFerrisWheel, RegisterSway;

void RegisterMotionTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterAnimRotation, RegisterAnimationMove, RegisterBlinker, RegisterCircling,
              RegisterFerrisWheel, RegisterSway});
}

}  // namespace Game
