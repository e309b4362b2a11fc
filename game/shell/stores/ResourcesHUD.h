#pragma once

#include "game/money/Balances.h"
#include "platform/canvas/TextBox.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// The player's balances and the window that shows them.
class ResourcesHUD : public Veltrane::UI::HudWindow, public Balances {
public:
    static void Describe(TypeBuilder<ResourcesHUD>& type);

    /// Windows that want to show the balances call these when they open and close.
    static void ShowHud();
    static void HideHud();

    Ref<TextBox> redDiamondsLabel, moneysLabel, ticketsLabel;

    void UpdateView();

protected:
    void Initialize() override;
    void OnWillShow() override;

private:
    ScopedConnection changes;
};

/// Shows the balances as part of another window.
class UIResources : public Component {
public:
    static void Describe(TypeBuilder<UIResources>& type);

    Ref<TextBox> moneyAmountLabel, redDiamondsAmountLabel, ticketsAmountLabel;

    void UpdateView();

    void OnCreate() override;
    void OnEnable() override { UpdateView(); }
};

}  // namespace Game
