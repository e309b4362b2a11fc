#include "game/base/Namespaces.h"
#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterDynamicResolution, RegisterEffectWrapper, RegisterExtinguishableFire, RegisterPoolWater,
    RegisterWading, RegisterWorldText;

void RegisterEffectsTypes(TypeRegistry& types) {
    AddTypes(types, "Game",
             {RegisterDynamicResolution, RegisterEffectWrapper, RegisterExtinguishableFire, RegisterPoolWater,
              RegisterWading, RegisterWorldText});
}

}  // namespace Game
