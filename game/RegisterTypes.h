#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

/// Registers all types that the game's scenes can contain, and sets up its layers. The application must
/// exist, and the SDK's types must be registered before.
void RegisterGameTypes(TypeRegistry& types);

}  // namespace Game
