#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterPriceItem, RegisterResourcesHUD, RegisterStoreWindow, RegisterIgnoreLabelParameters,
    RegisterImageAnimator, RegisterTestGoogleDoc;

void RegisterValuesTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterPriceItem, RegisterResourcesHUD, RegisterStoreWindow, RegisterIgnoreLabelParameters,
              RegisterImageAnimator, RegisterTestGoogleDoc});
}

}  // namespace Game
