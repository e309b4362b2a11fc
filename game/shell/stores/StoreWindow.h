#pragma once

#include "game/base/Namespaces.h"
#include "game/shell/stores/BalancesWindow.h"

namespace Game {

/// Opens whenever the player can't pay a price.
class StoreWindow : public BalancesWindow {
public:
    static void Describe(TypeBuilder<StoreWindow>& type);

    static void Open();  ///< the scene's one

    bool blockStoreWindow = false;  ///< it stays closed, whoever asks
    bool showResourcesHUD = true;

    using StandardWindow::Show;
    void Show(const Veltrane::UI::ShowArgs& args) override;

protected:
    bool ShowsBalances() const override { return showResourcesHUD; }
};

}  // namespace Game
