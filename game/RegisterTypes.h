#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

/// Whatever scenes of the game may hold. The SDK's types come first.
void RegisterGameTypes(TypeRegistry& types);

}  // namespace Game
