#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

void RegisterMissionsTypes(TypeRegistry& types);

}  // namespace Game
