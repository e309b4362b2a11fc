/*
 * Registers PriceSign, a marker component without members of its own.
 */
#include "game/shell/stores/PriceSign.h"

#include "platform/core/TypeSource.h"

namespace Game {

void RegisterPriceSign(TypeRegistry& types) { AddComponent<PriceSign>(types, "Game.PriceSign"); }

}  // namespace Game
