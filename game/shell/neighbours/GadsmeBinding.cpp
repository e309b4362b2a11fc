#include "game/shell/neighbours/GadsmeBinding.h"

#include "platform/render/Camera.h"

namespace Game {

void RegisterGadsmeBinding(TypeRegistry& types) { AddComponent<GadsmeBinding>(types, "Game.GadsmeBinding"); }

}  // namespace Game
