#pragma once

#include "game/base/Namespaces.h"
#include "game/shell/stores/BalancesWindow.h"

namespace Game {

/// The window where the player gets more money, red diamonds and tickets. It opens whenever he can't pay a
/// price.
class StoreWindow : public BalancesWindow {
public:
    static void Describe(TypeBuilder<StoreWindow>& type);

    static void Open();  ///< shows the StoreWindow of the scene, if there is one

    bool blockStoreWindow = false;  ///< if true, Show() does nothing
    bool showResourcesHUD = true;

    using StandardWindow::Show;
    void Show(const Veltrane::UI::ShowArgs& args) override;

protected:
    bool ShowsBalances() const override { return showResourcesHUD; }
};

}  // namespace Game
