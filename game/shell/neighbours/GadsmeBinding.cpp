#include "game/shell/neighbours/GadsmeBinding.h"

#include "platform/core/TypeSource.h"
#include "platform/render/Camera.h"

namespace Game {

GadsmeBinding* GadsmeBinding::Instance() { return known->Get(); }
void GadsmeBinding::OnCreate() { known = Ref<GadsmeBinding>(this); }
void GadsmeBinding::SetGadsmeCamera(Camera* value) { camera = value; }
Camera* GadsmeBinding::GadsmeCamera() const { return camera; }

void RegisterGadsmeBinding(TypeRegistry& types) { AddComponent<GadsmeBinding>(types, "Game.GadsmeBinding"); }

}  // namespace Game
