#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

void RegisterMultiplayerTypes(TypeRegistry& types);
void RegisterMultiplayerSpareTypes(TypeRegistry& types);

}  // namespace Game
