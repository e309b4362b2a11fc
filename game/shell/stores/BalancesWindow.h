#pragma once

#include "game/base/Namespaces.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// A window that also shows the player's balances while it is open.
class BalancesWindow : public Veltrane::UI::StandardWindow {
protected:
    virtual bool ShowsBalances() const = 0;
    void OnShown() override;
    void OnWillHide() override;
};

}  // namespace Game
