#include "game/shell/stores/BalancesWindow.h"

#include "game/shell/stores/ResourcesHUD.h"

namespace Game {

void BalancesWindow::OnShown() {
    if (ShowsBalances()) ResourcesHUD::ShowHud();
    StandardWindow::OnShown();
}

void BalancesWindow::OnWillHide() {
    if (ShowsBalances()) ResourcesHUD::HideHud();
    StandardWindow::OnWillHide();
}

}  // namespace Game
