#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

/// Registers all types that the game's scenes can contain. Register the SDK's types first.
void RegisterGameTypes(TypeRegistry& types);

}  // namespace Game
