#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

/// Whatever scenes of the game may hold. The SDK's types come first. The application must exist,
/// because this also sets up its layers.
void RegisterGameTypes(TypeRegistry& types);

}  // namespace Game
