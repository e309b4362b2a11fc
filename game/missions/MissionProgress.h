#pragma once

#include "game/base/GameState.h"
#include "game/base/StoredTime.h"
#include "platform/core/Text.h"

namespace Game {

/// How far the player has got with missions. All of it is stored, so that a failed or interrupted mission
/// begins anew when its scene does. MissionController has it, too: MissionController::CurrentMission.
struct MissionProgress {
    static constexpr auto& CurrentMission = GameState::CurrentMission;
    static inline const StoredInt CurrentGenericMission{"CurrentGenericMission"};
    static inline const StoredInt CurrentBonusMission{"CurrentBonusMission"};
    static inline const StoredInt BonusMissionCounter{"BonusMissionCounter"};
    static inline const StoredFlag IsMissionInitialized{"IsMissionInitialized",
                                                        FlagForm::Five};  ///< one runs
    static inline const StoredFlag IsBonusMissionActive{"IsBonusMissionActive", FlagForm::Five};
    static inline const StoredFlag AnyMissionWasActivated{"AnyMissionWasActivated", FlagForm::Five};
    static inline const StoredInt MissionsCompletedAmount{"missions_completed_amount"};
    static inline const StoredInt PlayerMissionsAttempts{"player_missions_attempts"};
    static inline const StoredText MissionSave{"MissionSave"};  ///< checkpoint: the name of its place
    static inline const StoredTime MissionStartTime{"MissionStartTime"};

    // Of one mission, by its id
    static StoredFlag Completed(int32_t id) { return {"mission_" + NumberText(id), FlagForm::One}; }
    static StoredFlag Active(int32_t id) { return {"mission_" + NumberText(id) + "_active", FlagForm::One}; }
    static StoredInt UsedVariants(int32_t id) { return StoredInt(NumberText(id) + "_UsedVariants"); }
};

}  // namespace Game
