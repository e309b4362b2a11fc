#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterCompanion, RegisterCompanionManager, RegisterOutfitManager, RegisterEmoteWheel,
    RegisterEmoteWheelArea;

void RegisterCompanionsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterCompanion, RegisterCompanionManager, RegisterOutfitManager, RegisterEmoteWheel,
              RegisterEmoteWheelArea});
}

}  // namespace Game
