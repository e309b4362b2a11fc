#pragma once

#include <cstdint>

#include "game/base/Stored.h"

namespace Game {

/// What missions pay. Until the player has claimed it, the plain reward is stored: if the program ends
/// before, the next start pays it.
struct MissionRewards {
    static float GetMissionReward(float multiplier);
    static float GetBonusMissionReward(int32_t lvl);
    static int32_t GetDiamondReward();  ///< for the mission before the current one

    static void Owe(int32_t money, int32_t diamonds);
    static void PayUnclaimed();  ///< what the program owed when it ended

private:
    static inline const StoredInt UnclaimedMoney{"UnclaimedMoney"}, UnclaimedDiamonds{"UnclaimedDiamonds"};
};

}  // namespace Game
