#include "game/monetisation/GadsmeBinding.h"

#include "game/world/controls/CameraManager.h"
#include "platform/render/Camera.h"

namespace Game {

void GadsmeBinding::OnCreate() {
    SceneSingleton::OnCreate();
    cameras = CameraManager::OnActiveCamera.Add(this, &GadsmeBinding::SetGadsmeCamera);
}

void RegisterGadsmeBinding(TypeRegistry& types) { AddComponent<GadsmeBinding>(types, "Game.GadsmeBinding"); }

}  // namespace Game
