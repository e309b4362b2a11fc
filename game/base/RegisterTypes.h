/*
 * Declares the single entry point that registers this folder's types.
 */
#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

void RegisterBaseTypes(TypeRegistry& types);

}  // namespace Game
