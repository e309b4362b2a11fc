#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

// One for each folder
void RegisterStoresTypes(TypeRegistry& types);
void RegisterHudTypes(TypeRegistry& types);
void RegisterWindowsTypes(TypeRegistry& types);
void RegisterShellSpareTypes(TypeRegistry& types);

}  // namespace Game
