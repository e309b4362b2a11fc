#include "game/shell/values/Balance.h"

#include "game/base/FindWindow.h"
#include "game/base/PlaySound.h"
#include "game/base/Rounding.h"
#include "game/shell/stores/CarStoreWindow.h"
#include "game/shell/stores/GunStoreWindow.h"
#include "game/shell/values/ResourcesHUD.h"
#include "platform/core/Random.h"

namespace Game {

void Balance::operator=(int32_t value) const {
    auto changes = amount != value;
    if (changes && quietUntil) PlayItsSound();
    amount = value;
    if (changes) ResourcesHUD::OnResourcesChanged.Raise();
    if (auto hud = FindWindow<ResourcesHUD>()) hud->UpdateView();
    if (!quietUntil) return;
    if (auto store = FindWindow<GunStoreWindow>()) store->TryShowAttentionIcons();
    if (auto store = FindWindow<CarStoreWindow>()) store->TryShowAttentionIcons();
}

void Balance::operator+=(int32_t value) const { *this = Saturated(int64_t{amount} + value); }

bool Balance::TrySpend(int32_t price) const {
    if (amount < price) return false;
    *this = Saturated(int64_t{amount} - price);
    return true;
}

void Balance::PlayItsSound() const {
    auto now = static_cast<float>(Clock::Current().RealTime());
    if (now <= *quietUntil) return;
    *quietUntil = now + Random::Current().Range(0.1f, 0.3f);
    PlaySound(sound);
}

}  // namespace Game
