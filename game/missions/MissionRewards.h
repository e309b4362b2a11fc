#pragma once

#include <cstdint>

#include "game/base/Stored.h"

namespace Game {

/// The rewards for missions. A reward is stored as unclaimed until the player claims it on the results page.
/// If the program ends before that, the next start pays the stored amount.
struct MissionRewards {
    static float GetMissionReward(float multiplier);
    static float GetBonusMissionReward(int32_t lvl);
    /// The diamonds for the mission that the player has just won. Call it after CurrentMission has advanced.
    static int32_t GetDiamondReward();

    /// Stores the unclaimed reward; pass 0, 0 once it is claimed.
    static void Owe(int32_t money, int32_t diamonds);
    static void PayUnclaimed();  ///< pays the stored reward, if any; call when a scene starts

private:
    static inline const StoredInt UnclaimedMoney{"UnclaimedMoney"}, UnclaimedDiamonds{"UnclaimedDiamonds"};
};

}  // namespace Game
