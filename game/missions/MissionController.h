#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/missions/MissionDetails.h"
#include "game/missions/MissionProgress.h"

namespace Game {

class Mission;
class MissionGenericBase;

/// Starts and ends missions, and decides which one is next: first the scene's authored missions, in their
/// order, then endless ones, which are made from templates. A bonus mission is offered before every fourth
/// authored one. A failed or interrupted mission starts again when the scene is reloaded.
///
///     phone rings → ActivateMission → … → results window → MissionCompleted → StartNextMission → phone rings
///                         ↑                             ↘ MissionFail → the scene is reloaded ┐
///                         └────────────────────────────────────────────────────────────────────┘
class MissionController : public Component, public MissionProgress {
public:
    static void Describe(TypeBuilder<MissionController>& type);

    static inline Static<WeakRef<MissionController>> Ins;
    static inline StaticEvent<int32_t> OnMissionActivatedEvent;  ///< passes the mission's number
    /// Set when a mission is won: the player may then be asked for a rating before the next one.
    static inline Static<bool> afterCompletedMission{false};
    static inline Static<int> defeats{0};  ///< number of missions lost since the last one that was won

    std::vector<Ref<Mission>> missions;  ///< authored missions; the id of each is its index
    // The children of these objects are the checkpoints
    Ref<SceneObject> missionsPointSavesParent, missionsTriggerSavesParent;
    /// Templates of the endless missions (`genericMissions`) and of the bonus missions.
    std::vector<Ref<MissionGenericBase>> genericMissions, bonusMissions;

    /// The copy of a template that is being played; null during an authored mission.
    WeakRef<MissionGenericBase> currentGenericMission;
    int32_t prize = 0;  ///< money for winning, set by MissionStage::Pay(), paid out by MissionCompleted()

    /// Whether the last authored mission is over; earlier ones may have been skipped.
    bool AllNormalMissionsCompleted() const;
    /// Returns the authored mission with this index, or null if there is none. During a bonus mission, and
    /// once the endless missions have begun, it ignores `index` and returns the bonus or endless mission.
    /// The details live as long as the scene. The same holds for the lists below.
    MissionDetails* GetMissionDetails(int32_t index);
    MissionDetails* GetCurrentMissionDetails() { return GetMissionDetails(CurrentMission); }
    std::vector<MissionDetails*> GetAvailableMissions();  ///< the player can start only the first
    std::vector<MissionDetails*> GetAllMissionsDetails();

    void ActivateMission(int32_t id);
    void ActiveCurrentMissionAssets();  ///< starts the mission that the stored progress names
    void MissionCompleted();  ///< stores the win and pays the prize; called when the results are shown
    /// Decides that the mission is won or lost. Returns false if the opposite was decided earlier.
    /// If the player dies after winning, the win counts, and then the scene is reloaded.
    bool Decide(bool isWin);

    // Between missions. These functions return at once; routines then wait for windows to close.
    void StartNextMission(float dalay);  ///< lets the phone ring, `dalay` seconds later
    void MissionFail();                  ///< reloads the scene
    /// Whether the scene is about to be reloaded.
    bool IsBeginningAnew() const { return failing.IsRunning(); }
    void ShowMission(MissionDetails* missionDetails);  ///< starts the mission without a phone call
    void ShowHideMission();  ///< starts the mission: the player has answered the phone

    void LoadMissionSave(const std::string& saveName);
    void OnStartTryLoadMissionSave();
    void SetPlayerPosition(SceneObject* save);

    void OnCreate() override;
    void OnStart() override;

private:
    static Routine Restore(MissionController& controller);

    static Routine CallForFirstMission(MissionController& controller);
    static Routine CallForNextMission(MissionController& controller, float dalay);
    static Routine BeginWithDescription(MissionController& controller, MissionDetails* details);
    static Routine BeginAnew(MissionController& controller);
    void WaitForFirstMission();
    void Continue(Routine sequence);
    void StopWaiting();

    /// The template of the current endless mission, or of the one that comes `after` missions later.
    MissionGenericBase* GenericTemplate(size_t after = 0) const;
    MissionGenericBase* BonusTemplate() const;
    Mission* FindMission(int32_t id) const;
    int32_t NextMission() const;
    void Interrupt();
    void PlayAuthored(int32_t id);
    void PlayCopy(const MissionGenericBase* original);
    void OfferBonusMission(std::vector<MissionDetails*>& list) const;
    void CountCompleted();
    void EndFights();  ///< stops everybody who attacks the player

    std::optional<bool> isWon;  ///< empty until the mission is won or lost
    Routine waiting;            ///< waits for windows and then offers the next mission
    Routine failing;            ///< reloads the scene after a failure
};

}  // namespace Game
