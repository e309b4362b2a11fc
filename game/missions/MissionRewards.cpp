#include "game/missions/MissionRewards.h"

#include <algorithm>

#include "game/base/Rounding.h"
#include "game/missions/MissionProgress.h"
#include "game/money/Balances.h"
#include "game/money/UpgradeController.h"
#include "game/world/people/Player.h"
#include "platform/storage/Storage.h"

namespace Game {

float MissionRewards::GetMissionReward(float multiplier) {
    auto upgrades = UpgradeController::Instance->Get();
    if (!upgrades) return 0;
    return RoundTo(upgrades->GetMissionReward() * multiplier * Player::EarningsMultiplier(), 10);
}

float MissionRewards::GetBonusMissionReward(int32_t lvl) {
    auto upgrades = UpgradeController::Instance->Get();
    if (!upgrades) return 0;
    auto from = WholePart(upgrades->GetAvgUpgradeLevel(true));
    return static_cast<float>(WholePart(upgrades->GetCost("turbo", from, from + lvl)) / 10 * 10);
}

int32_t MissionRewards::GetDiamondReward() {
    int32_t mission = MissionProgress::CurrentMission;
    return mission > 0 && mission % 4 == 0 ? std::max(mission - 3, 1) : 0;
}

void MissionRewards::Owe(int32_t money, int32_t diamonds) {
    UnclaimedMoney = money;
    UnclaimedDiamonds = diamonds;
}

void MissionRewards::PayUnclaimed() {
    int32_t money = UnclaimedMoney, diamonds = UnclaimedDiamonds;
    if (money == 0 && diamonds == 0) return;
    Storage::Batch payment(Storage::Current());
    Owe(0, 0);
    Balances::MoneyAmount += money;
    Balances::RedDiamondsAmount += diamonds;
}

}  // namespace Game
