#pragma once

#include "game/money/Balance.h"
#include "game/money/PriceItem.h"

namespace Game {

/// The player's money, red diamonds and tickets:
///
///     if (Balances::TrySpendMoney(price)) …
///     Balances::MoneyAmount += reward;
struct Balances {
    /// Real time in seconds: no further sound plays until then. Despite their names, these aren't intervals.
    static inline Static<float> takeMoneyAudioInterval{0.1f}, takeDiamondAudioInterval{0.1f};
    static inline const Balance MoneyAmount{"MoneyAmount", "take_money", takeMoneyAudioInterval};
    static inline const Balance RedDiamondsAmount{"RedDiamondsAmount", "take_diamond",
                                                  takeDiamondAudioInterval};
    static inline const Balance TicketsAmount{"TicketsAmount"};
    static inline StaticEvent<> OnResourcesChanged;
    static inline StaticEvent<> OnResourcesSet;  ///< money or diamonds were set, even to the same amount

    static bool TrySpendMoney(int32_t amount) { return MoneyAmount.TrySpend(amount); }
    static bool TrySpendRedDiamonds(int32_t amount) { return RedDiamondsAmount.TrySpend(amount); }
    static bool TrySpendTickets(int32_t amount) { return TicketsAmount.TrySpend(amount); }
    /// False if the player can't pay the price, and always for PriceType::None: what is free can't be bought.
    static bool TrySpend(const PriceItem& priceItem);
    static void AddMoney(int32_t amount) { MoneyAmount += amount; }
    static void AddRedDiamonds(int32_t amount) { RedDiamondsAmount += amount; }
};

}  // namespace Game
