#pragma once

#include "game/base/GameState.h"
#include "game/base/StoredTime.h"
#include "platform/core/Text.h"

namespace Game {

/// The player's progress in the missions. All of it is stored, so that a failed or interrupted mission can
/// start again when the scene is loaded. MissionController inherits these members.
struct MissionProgress {
    static constexpr auto& CurrentMission = GameState::CurrentMission;
    static inline const StoredInt CurrentGenericMission{"CurrentGenericMission"};
    static inline const StoredInt CurrentBonusMission{"CurrentBonusMission"};
    static inline const StoredInt BonusMissionCounter{"BonusMissionCounter"};
    /// Whether a mission is running.
    static inline const StoredFlag IsMissionInitialized{"IsMissionInitialized", FlagForm::Five};
    static inline const StoredFlag IsBonusMissionActive{"IsBonusMissionActive", FlagForm::Five};
    static inline const StoredFlag AnyMissionWasActivated{"AnyMissionWasActivated", FlagForm::Five};
    static inline const StoredInt MissionsCompletedAmount{"missions_completed_amount"};
    static inline const StoredInt PlayerMissionsAttempts{"player_missions_attempts"};
    static inline const StoredText MissionSave{"MissionSave"};  ///< name of the checkpoint's object
    static inline const StoredTime MissionStartTime{"MissionStartTime"};

    // State of a single mission, by its id
    static StoredFlag Completed(int32_t id) { return {"mission_" + NumberText(id), FlagForm::One}; }
    static StoredFlag Active(int32_t id) { return {"mission_" + NumberText(id) + "_active", FlagForm::One}; }
    static StoredInt UsedVariants(int32_t id) { return StoredInt(NumberText(id) + "_UsedVariants"); }
};

}  // namespace Game
