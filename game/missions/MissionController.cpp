#include "game/missions/MissionController.h"

#include <algorithm>

#include "game/base/Deeds.h"
#include "game/base/Listed.h"
#include "game/base/PlaceCopy.h"
#include "game/base/Show.h"
#include "game/missions/Mission.h"
#include "game/missions/MissionGenericBase.h"
#include "game/missions/MissionRewards.h"
#include "game/money/Balances.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/people/Player.h"
#include "game/world/sounds/Music.h"
#include "platform/core/TypeSource.h"

namespace Game {

void MissionController::Describe(TypeBuilder<MissionController>& type) {
    type.Field<&MissionController::missions>()
        .Field<&MissionController::missionsPointSavesParent>()
        .Field<&MissionController::missionsTriggerSavesParent>()
        .Field<&MissionController::genericMissions>()
        .Field<&MissionController::bonusMissions>()
        .Method("ActivateMission", &MissionController::ActivateMission)
        .Method("ShowHideMission", &MissionController::ShowHideMission)
        .Method("SetPlayerPosition", [](MissionController& controller,
                                        const Ref<SceneObject>& save) { controller.SetPlayerPosition(save); })
        .Method("ActiveCurrentMissionAssets", &MissionController::ActiveCurrentMissionAssets)
        .Method("MissionFail", &MissionController::MissionFail)
        .Method("StartNextMission", &MissionController::StartNextMission)
        .Method("LoadMissionSave", &MissionController::LoadMissionSave);
}

void MissionController::OnCreate() {
    Ins = this;
    GameState::OnPlayerDied.Add(this, [this] {
        if (Ins->Get() == this) Decide(false);
    });
}

// The list of missions

bool MissionController::AllNormalMissionsCompleted() const { return CurrentMission >= std::ssize(missions); }

MissionGenericBase* MissionController::GenericTemplate(size_t after) const {
    if (genericMissions.empty()) return nullptr;
    auto turn = static_cast<uint32_t>(CurrentGenericMission) + after;
    return genericMissions[turn % genericMissions.size()].Get();
}

MissionGenericBase* MissionController::BonusTemplate() const {
    return bonusMissions.empty() ? nullptr : bonusMissions.front().Get();
}

Mission* MissionController::FindMission(int32_t id) const {
    auto found = std::ranges::find_if(
        missions, [&](const Ref<Mission>& mission) { return mission && mission->missionDetails.id == id; });
    return found == missions.end() ? nullptr : found->Get();
}

MissionDetails* MissionController::GetMissionDetails(int32_t index) {
    auto original = IsBonusMissionActive ? BonusTemplate() : nullptr;
    if (!original && AllNormalMissionsCompleted()) original = GenericTemplate();
    if (original) return &original->missionDetails;
    auto isThere = index >= 0 && index < std::ssize(missions) && missions[static_cast<size_t>(index)];
    return isThere ? &missions[static_cast<size_t>(index)]->missionDetails : nullptr;
}

std::vector<MissionDetails*> MissionController::GetAllMissionsDetails() {
    std::vector<MissionDetails*> list;
    for (auto& mission : missions) {
        if (mission) list.push_back(&mission->missionDetails);
    }
    return list;
}

std::vector<MissionDetails*> MissionController::GetAvailableMissions() {
    auto list = GetAllMissionsDetails();
    std::erase_if(list, [](auto details) { return details->IsCompleted(); });
    auto inTurn = AllNormalMissionsCompleted();
    for (size_t i = 0; i < genericMissions.size(); ++i) {
        auto original = inTurn ? GenericTemplate(i) : genericMissions[i].Get();
        if (original) list.push_back(&original->missionDetails);
    }
    if (!inTurn) OfferBonusMission(list);
    return list;
}

/// Inserts the bonus mission before the fourth authored mission, then before every fourth one. If the player
/// skips it, it is offered before the next of these.
void MissionController::OfferBonusMission(std::vector<MissionDetails*>& list) const {
    auto bonus = BonusTemplate();
    auto first = std::max(BonusMissionCounter * 4 + 3, int32_t{CurrentMission});
    auto place = std::ranges::find_if(list, [&](const MissionDetails* details) {
        return details->id >= first && details->id % 4 == 3 && details->id < std::ssize(missions);
    });
    if (bonus && place != list.end()) list.insert(place, &bonus->missionDetails);
}

// Starting a mission

void MissionController::ActivateMission(int32_t id) {
    if (id >= MissionDetails::FirstBonusId && BonusTemplate()) {
        Interrupt();
        CurrentBonusMission = id;
        IsBonusMissionActive = true;
        PlayCopy(BonusTemplate());
        return;
    }
    // Even when the endless missions have begun, `id` may mean an authored mission that was skipped.
    auto mission = FindMission(id);
    auto isAuthored = !AllNormalMissionsCompleted() || (mission && !mission->missionDetails.IsCompleted());
    Interrupt();
    if (isAuthored) {
        PlayAuthored(id);
    } else {
        PlayCopy(GenericTemplate());
    }
}

void MissionController::ActiveCurrentMissionAssets() {
    if (IsBonusMissionActive && BonusTemplate()) {
        ActivateMission(CurrentBonusMission);
    } else if (AllNormalMissionsCompleted()) {
        Interrupt();
        PlayCopy(GenericTemplate());
    } else {
        ActivateMission(CurrentMission);
    }
}

/// Ends the current mission without a result.
void MissionController::Interrupt() {
    StopWaiting();
    isWon.reset();
    prize = 0;
    MissionStartTime.SetNow();
    AnyMissionWasActivated = true;
    GameState::hideIndicator = false;
    IsMissionInitialized = false;
    IsBonusMissionActive = false;
    for (auto templates : {&genericMissions, &bonusMissions}) {
        for (auto& original : *templates) {
            if (!original) continue;
            original->Owner().SetActive(false);
            original->missionDetails.SetActive(false);
        }
    }
    if (auto played = currentGenericMission.Get()) {
        // Destroy() waits for the end of the frame, but the next mission may use the same objects now.
        played->Owner().SetActive(false);
        played->Owner().Destroy();
    }
    currentGenericMission = nullptr;
}

void MissionController::PlayAuthored(int32_t id) {
    for (auto& mission : missions) {
        if (!mission) continue;
        auto isWanted = mission->missionDetails.id == id;
        if (isWanted) {
            CurrentMission = id;
            IsMissionInitialized = true;
        }
        mission->Owner().SetActive(isWanted);
        if (isWanted) mission->ActivateMission();
        mission->missionDetails.SetActive(isWanted);
        if (!isWanted) mission->MissionDisabled();
    }
    OnMissionActivatedEvent.Raise(CurrentMission);
}

void MissionController::PlayCopy(const MissionGenericBase* original) {
    constexpr float Hardest = 30;
    for (auto& mission : missions) {
        if (!mission) continue;
        mission->Owner().SetActive(false);
        mission->missionDetails.SetActive(false);
    }
    if (!original) return;
    auto& place = original->Owner();
    auto object = CopyTo(place, place.Position(), place.Rotation());
    currentGenericMission = object->Find<MissionGenericBase>();
    currentGenericMission->SetDifficulty(static_cast<float>(CurrentGenericMission) / Hardest);
    currentGenericMission->ActivateMission();
    IsMissionInitialized = true;
    OnMissionActivatedEvent.Raise(CurrentGenericMission);
}

// The end of a mission

bool MissionController::Decide(bool isWin) {
    Music::CalmDown();
    if (!isWon) {
        isWon = isWin;
        // The player may also die between two missions.
        if (IsMissionInitialized) defeats = isWin ? 0 : defeats + 1;
        if (isWin) EndFights();
    }
    if (*isWon == isWin) return true;
    // The player died after winning. He keeps the win, but the scene has to be reloaded.
    if (!isWin) MissionFail();
    return false;
}

void MissionController::EndFights() {
    for (auto bot : Listed<PlayerAI>::Active()) {
        if (bot->IsAfterPlayer()) bot->MakePeace();
    }
}

void MissionController::MissionCompleted() {
    GameState::hideIndicator = true;
    IsMissionInitialized = false;
    CountCompleted();
    SetActive(missionsTriggerSavesParent, true);
    if (prize > 0) Balances::AddMoney(std::exchange(prize, 0));
    MissionsCompletedAmount = MissionsCompletedAmount + 1;
    Deeds::Tell("detective");
    afterCompletedMission = true;
}

void MissionController::CountCompleted() {
    auto details = GetCurrentMissionDetails();
    if (details) details->SetActive(false);
    if (IsBonusMissionActive) {
        CurrentBonusMission = CurrentBonusMission + 1;
        BonusMissionCounter = BonusMissionCounter + 1;
        IsBonusMissionActive = false;
        CurrentMission = NextMission();
    } else if (AllNormalMissionsCompleted()) {
        if (auto played = currentGenericMission.Get()) played->SetUsedVariants(played->UsedVariants() + 1);
        CurrentGenericMission = CurrentGenericMission + 1;
    } else {
        if (details) details->SetCompleted(true);
        CurrentMission = NextMission();
    }
}

/// The first authored mission after the current one that isn't completed yet. After a bonus mission, this
/// skips an authored mission that wasn't played, but GetAvailableMissions() still offers it.
int32_t MissionController::NextMission() const {
    int32_t next = CurrentMission + 1;
    auto isPlayed = [&] {
        auto& mission = missions[static_cast<size_t>(next)];
        return !mission || mission->missionDetails.IsCompleted();
    };
    while (next < std::ssize(missions) && isPlayed()) ++next;
    return next;
}

// The start of the scene

void MissionController::OnStart() { StartRoutine(Restore(*this)); }

Routine MissionController::Restore(MissionController& controller) {
    co_yield EndOfFrame();
    co_yield EndOfFrame();
    controller.OnStartTryLoadMissionSave();
    MissionRewards::PayUnclaimed();
    if (IsMissionInitialized) controller.ActiveCurrentMissionAssets();
    if (!IsMissionInitialized) controller.WaitForFirstMission();
}

void MissionController::OnStartTryLoadMissionSave() {
    auto place = MissionSave.Get();
    if (!place.empty()) LoadMissionSave(place);
}

void MissionController::LoadMissionSave(const std::string& saveName) {
    SceneObject* place = nullptr;
    if (missionsPointSavesParent) {
        for (auto save : missionsPointSavesParent->Children()) {
            auto isWanted = save->Name() == saveName;
            save->SetActive(isWanted);
            if (isWanted) place = save;
        }
    }
    if (missionsTriggerSavesParent) {
        for (auto save : missionsTriggerSavesParent->Children()) {
            if (save->Name() == saveName) place = save;
        }
    }
    SetPlayerPosition(place);
}

void MissionController::SetPlayerPosition(SceneObject* save) {
    auto player = Player::Instance->Get();
    if (!save || !player) return;
    player->Teleport(save->Position());
    player->Owner().SetRotation(save->Rotation());
}

void RegisterMissionController(TypeRegistry& types) {
    AddComponent<MissionController>(types, "Game.MissionController");
}

}  // namespace Game
