#include "game/RegisterTypes.h"

#include "platform/core/TypeSource.h"

namespace Game {

void RegisterDressingTypes(TypeRegistry& types) { AddTypes(types, "Game", {}); }

}  // namespace Game
