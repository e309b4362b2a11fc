#include "game/shell/stores/GunStoreWindow.h"

#include "platform/core/TypeSource.h"

namespace Game {

void GunStoreWindow::Initialize() {
    StandardWindow::Initialize();
    Instance = Ref<GunStoreWindow>(this);
}

void RegisterGunStoreWindow(TypeRegistry& types) {
    AddComponent<GunStoreWindow, Veltrane::UI::StandardWindow>(types, "Game.GunStoreWindow");
}

}  // namespace Game
