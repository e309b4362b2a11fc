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

/// The chain of missions. The authored ones come in their order, then endless ones from templates; a bonus
/// mission is offered now and then. A failed or interrupted one begins anew when its scene does.
///
///     phone rings → ActivateMission → … → results window → MissionCompleted → StartNextMission → phone rings
///                         ↑                             ↘ MissionFail → the scene begins anew ┐
///                         └────────────────────────────────────────────────────────────────────┘
class MissionController : public Component, public MissionProgress {
public:
    static void Describe(TypeBuilder<MissionController>& type);

    static inline Static<WeakRef<MissionController>> Ins;
    static inline StaticEvent<int32_t> OnMissionActivatedEvent;  ///< CurrentMission or CurrentGenericMission
    static inline Static<bool> afterCompletedMission{false};     ///< a rating may be asked for

    std::vector<Ref<Mission>> missions;  ///< in their order; each one's id is its place
    Ref<SceneObject> missionsPointSavesParent, missionsTriggerSavesParent;
    std::vector<Ref<MissionGenericBase>> genericMissions, bonusMissions;  ///< templates

    WeakRef<MissionGenericBase> currentGenericMission;  ///< the copy that is played
    int32_t prize = 0;  ///< paid when the win counts: who is interrupted before that plays once more

    // The details are the scene's own and live as long as it
    bool AllNormalMissionsCompleted() const;           ///< by the counter; some may have been passed over
    MissionDetails* GetMissionDetails(int32_t index);  ///< none in a scene without missions
    MissionDetails* GetCurrentMissionDetails() { return GetMissionDetails(CurrentMission); }
    std::vector<MissionDetails*> GetAvailableMissions();  ///< only the first can be taken
    std::vector<MissionDetails*> GetAllMissionsDetails();

    void ActivateMission(int32_t id);
    void ActiveCurrentMissionAssets();  ///< begins what the stored state names
    void MissionCompleted();
    /// What happens first decides how it ends; false after the opposite. Who has won and dies begins anew.
    bool Decide(bool isWin);

    // What comes in between, with its waits
    void StartNextMission(float dalay);
    void MissionFail();
    bool IsBeginningAnew() const { return failing.IsRunning(); }  ///< after a failure
    void ShowMission(MissionDetails* missionDetails);
    void ShowHideMission();  ///< the phone was answered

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

    MissionGenericBase* GenericTemplate(size_t after = 0) const;  ///< the next one, or a later one
    MissionGenericBase* BonusTemplate() const;
    Mission* FindMission(int32_t id) const;
    int32_t NextMission() const;
    void Interrupt();
    void PlayAuthored(int32_t id);
    void PlayCopy(const MissionGenericBase* original);
    void OfferBonusMission(std::vector<MissionDetails*>& list) const;
    void CountCompleted();
    void EndFights();  ///< who was after the player lets go

    std::optional<bool> isWon;  ///< none while nothing has ended the mission
    Routine waiting;            ///< leads to the next mission
    Routine failing;            ///< leads to the same one again
};

}  // namespace Game
