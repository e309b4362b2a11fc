#include "game/money/Balance.h"

#include "game/base/PlaySound.h"
#include "game/base/Rounding.h"
#include "game/money/Balances.h"
#include "platform/core/Random.h"

namespace Game {

void Balance::operator=(int32_t value) const {
    auto changes = amount != value;
    if (changes && quietUntil) PlayItsSound();
    amount = value;
    if (changes) Balances::OnResourcesChanged.Raise();
    if (quietUntil) Balances::OnResourcesSet.Raise();
}

void Balance::operator+=(int32_t value) const { *this = Saturated(int64_t{amount} + value); }

bool Balance::TrySpend(int32_t price) const {
    if (amount < price) return false;
    *this = Saturated(int64_t{amount} - price);
    return true;
}

bool Balances::TrySpend(const PriceItem& priceItem) {
    switch (priceItem.priceType) {
        case PriceType::Money:
            return TrySpendMoney(priceItem.amount);
        case PriceType::RedDiamonds:
            return TrySpendRedDiamonds(priceItem.amount);
        default:
            return false;
    }
}

void Balance::PlayItsSound() const {
    auto now = static_cast<float>(Clock::Current().RealTime());
    if (now <= *quietUntil) return;
    *quietUntil = now + Random::Current().Range(0.1f, 0.3f);
    PlaySound(sound);
}

}  // namespace Game
