#pragma once

#include "game/shell/values/Balance.h"
#include "game/shell/values/PriceItem.h"
#include "platform/canvas/TextBox.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

/// The player's money, red diamonds and tickets, and the window that shows them:
///
///     if (ResourcesHUD::TrySpendMoney(price)) …
///     ResourcesHUD::MoneyAmount += reward;
class ResourcesHUD : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<ResourcesHUD>& type);

    static inline Static<float> takeMoneyAudioInterval{0.1f}, takeDiamondAudioInterval{0.1f};
    static inline const Balance MoneyAmount{"MoneyAmount", "take_money", takeMoneyAudioInterval};
    static inline const Balance RedDiamondsAmount{"RedDiamondsAmount", "take_diamond",
                                                  takeDiamondAudioInterval};
    static inline const Balance TicketsAmount{"TicketsAmount"};
    static inline StaticEvent<> OnResourcesChanged;

    static bool TrySpendMoney(int32_t amount) { return MoneyAmount.TrySpend(amount); }
    static bool TrySpendRedDiamonds(int32_t amount) { return RedDiamondsAmount.TrySpend(amount); }
    static bool TrySpendTickets(int32_t amount) { return TicketsAmount.TrySpend(amount); }
    static bool TrySpend(const PriceItem& priceItem);  ///< false for what is free
    static void AddMoney(int32_t amount) { MoneyAmount += amount; }
    static void AddRedDiamonds(int32_t amount) { RedDiamondsAmount += amount; }

    /// The window, for as long as another one is open that wants it.
    static void ShowHud();
    static void HideHud();

    Ref<TextBox> redDiamondsLabel, moneysLabel, ticketsLabel;

    void UpdateView();

protected:
    void OnWillShow() override;
};

/// The balances inside any window.
class UIResources : public Component {
public:
    static void Describe(TypeBuilder<UIResources>& type);

    Ref<TextBox> moneyAmountLabel, redDiamondsAmountLabel, ticketsAmountLabel;

    void UpdateView();

    void OnCreate() override;
    void OnEnable() override { UpdateView(); }

private:
    ScopedConnection changes;
};

}  // namespace Game
