#include "game/shell/stores/StoreWindow.h"

#include "game/base/FindWindow.h"

namespace Game {

void StoreWindow::Describe(TypeBuilder<StoreWindow>& type) {
    type.Field<&StoreWindow::blockStoreWindow>().Field<&StoreWindow::showResourcesHUD>();
}

void StoreWindow::Open() {
    if (auto window = FindWindow<StoreWindow>()) window->Show();
}

void StoreWindow::Show(const Veltrane::UI::ShowArgs& args) {
    if (!blockStoreWindow) StandardWindow::Show(args);
}

void RegisterStoreWindow(TypeRegistry& types) {
    AddComponent<StoreWindow, Veltrane::UI::StandardWindow>(types, "Game.StoreWindow");
}

}  // namespace Game
