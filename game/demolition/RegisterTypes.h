#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

void RegisterDemolitionTypes(TypeRegistry& types);

}  // namespace Game
