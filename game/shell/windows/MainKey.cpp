#include "game/shell/windows/MainKey.h"

#include "platform/core/TypeSource.h"

namespace Game {

void RegisterMainKey(TypeRegistry& types) { AddComponent<MainKey>(types, "Game.MainKey"); }

}  // namespace Game
