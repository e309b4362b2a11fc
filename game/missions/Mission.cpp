#include "game/missions/Mission.h"

#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/missions/EndOfMission.h"
#include "game/missions/MissionPart.h"
#include "game/missions/MissionProgress.h"
#include "game/missions/MissionTarget.h"
#include "game/missions/TriggerGame.h"

namespace Game {

void Mission::Describe(TypeBuilder<Mission>& type) {
    type.Field<&Mission::onActivate>()
        .Field<&Mission::OnMissionCompletedEvent>()
        .Field<&Mission::activateGOsWhenMissionActivated>()
        .Field<&Mission::disableGOsWhenMissionDisabled>()
        .Field<&Mission::saveOnActivate>()
        .Field<&Mission::saveNameObject>()
        .Field<&Mission::missionDetails>()
        .Field<&Mission::missionParts>()
        .Method("MissionPartCompleted", &Mission::MissionPartCompleted)
        .Method("MissionCompleted", &Mission::MissionCompleted);
}

void Mission::ActivateMission() {
    Rearm();
    if (saveOnActivate && saveNameObject) MissionProgress::MissionSave = saveNameObject->Name();
    SetAllActive(activateGOsWhenMissionActivated, true);
    onActivate.Run();
    if (missionParts.empty()) return;
    for (auto& part : missionParts) {
        SetActive(part, false);
    }
    Begin(0);
}

void Mission::MissionDisabled() { SetAllActive(disableGOsWhenMissionDisabled, false); }

void Mission::Begin(size_t part) {
    if (!missionParts[part]) return;
    missionParts[part]->Owner().SetActive(true);
    missionParts[part]->Activate();
}

void Mission::MissionPartCompleted(int32_t partIndex) {
    auto index = static_cast<size_t>(partIndex);
    if (partIndex < 0 || index >= missionParts.size() || !missionParts[index] || !Owner().IsActive()) return;
    missionParts[index]->Owner().SetActive(false);
    missionParts[index]->Complete();
    if (index + 1 < missionParts.size()) {
        Begin(index + 1);
    } else {
        MissionCompleted();
    }
}

void Mission::MissionCompleted() {
    if (isCompleted || missionDetails.IsCompleted()) return;
    if (missionDetails.id != MissionProgress::CurrentMission) return;
    isCompleted = true;
    PlaySound("task_finished");
    EndOfMission::OnResultsAwaited.Raise();
    EndOfMission::OnLastStepDone.Raise();
    OnMissionCompletedEvent.Run();
    if (auto target = Owner().FindBelow<MissionTarget>()) target->MissionCompleted();
}

/// Resets steps, targets and zones, since the mission may have been played before in this scene.
void Mission::Rearm() {
    isCompleted = false;
    auto rearm = [](const SceneObject& object) {
        for (auto target : object.FindAllBelow<MissionTarget>(true)) target->Rearm();
        for (auto zone : object.FindAllBelow<TriggerGame>(true)) zone->called = false;
    };
    auto rearmAll = [&](const std::vector<Ref<SceneObject>>& objects) {
        for (auto& object : objects) {
            if (object) rearm(*object);
        }
    };
    rearm(Owner());
    rearmAll(activateGOsWhenMissionActivated);
    for (auto& part : missionParts) {
        if (!part) continue;
        rearm(part->Owner());
        rearmAll(part->activateGOsWhenMissionPartActivated);
    }
}

void RegisterMission(TypeRegistry& types) { AddComponent<Mission>(types, "Game.Mission"); }

}  // namespace Game
