#pragma once

#include <cstdint>

#include "game/base/Stored.h"

namespace Game {

/// The rewards for missions. As long as the player hasn't claimed a reward, it is stored as unclaimed,
/// without extras for videos. If the program ends before he claims it, the next start pays it.
struct MissionRewards {
    static float GetMissionReward(float multiplier);
    static float GetBonusMissionReward(int32_t lvl);
    static int32_t GetDiamondReward();  ///< for the mission before CurrentMission

    /// Stores the unclaimed reward; pass 0, 0 once it is claimed.
    static void Owe(int32_t money, int32_t diamonds);
    static void PayUnclaimed();  ///< call when a scene starts

private:
    static inline const StoredInt UnclaimedMoney{"UnclaimedMoney"}, UnclaimedDiamonds{"UnclaimedDiamonds"};
};

}  // namespace Game
