#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

// Each function registers the component types of one subfolder.
void RegisterStoresTypes(TypeRegistry& types);
void RegisterHudTypes(TypeRegistry& types);
void RegisterWindowsTypes(TypeRegistry& types);
void RegisterShellSpareTypes(TypeRegistry& types);

}  // namespace Game
