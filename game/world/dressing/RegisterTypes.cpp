#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

TypeSource RegisterEffectWrapper;

void RegisterDressingTypes(TypeRegistry& types) { AddTypes(types, "Game", {RegisterEffectWrapper}); }

}  // namespace Game
