#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

void RegisterMoneyTypes(TypeRegistry& types);

}  // namespace Game
