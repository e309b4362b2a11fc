/*
 * Declares the single entry point for registering the monetisation components.
 */
#pragma once

#include "game/base/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Game {

void RegisterMonetisationTypes(TypeRegistry& types);

}  // namespace Game
