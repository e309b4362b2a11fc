#include "game/shell/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterResourcesHUD, RegisterStoreWindow, RegisterIgnoreLabelParameters, RegisterImageAnimator,
    RegisterTestGoogleDoc;

void RegisterValuesTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterResourcesHUD, RegisterStoreWindow, RegisterIgnoreLabelParameters, RegisterImageAnimator,
              RegisterTestGoogleDoc});
}

}  // namespace Game
