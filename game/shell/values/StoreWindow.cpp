#include "game/shell/values/StoreWindow.h"

#include "game/shell/values/FindWindow.h"
#include "game/shell/values/ResourcesHUD.h"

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

void StoreWindow::OnShown() {
    if (showResourcesHUD) ResourcesHUD::ShowHud();
    StandardWindow::OnShown();
}

void StoreWindow::OnWillHide() {
    if (showResourcesHUD) ResourcesHUD::HideHud();
    StandardWindow::OnWillHide();
}

void RegisterStoreWindow(TypeRegistry& types) {
    AddComponent<StoreWindow, Veltrane::UI::StandardWindow>(types, "Game.StoreWindow");
}

}  // namespace Game
