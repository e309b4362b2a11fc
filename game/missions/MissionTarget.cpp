#include "game/missions/MissionTarget.h"

#include "game/base/Vibrate.h"
#include "game/missions/EndOfMission.h"
#include "game/missions/MissionProgress.h"
#include "game/world/bots/CombatZone.h"
#include "platform/physics/Collider.h"
#include "platform/scene/Layers.h"

namespace Game {

void MissionTarget::Describe(TypeBuilder<MissionTarget>& type) {
    type.Field<&MissionTarget::OnMissionCompleted>()
        .Field<&MissionTarget::combatZone>()
        .Field<&MissionTarget::disableOnComplete>()
        .Field<&MissionTarget::completedDelay>()
        .Field<&MissionTarget::saveNameObject>()
        .Field<&MissionTarget::stepsToComplete>()
        .Field<&MissionTarget::useOnColliderStay>()
        .Method("MissionCompleted", &MissionTarget::MissionCompleted)
        .Method("MissionFail", &MissionTarget::MissionFail);
}

void MissionTarget::Test(Collider& body) {
    if (isCompleted || body.Owner().Layer() != Layers::ByName("Player")) return;
    other = &body.Owner();
    if (!combatZone || combatZone->AllGuardsKnockedOver()) MissionCompleted();
}

void MissionTarget::MissionCompleted() {
    if (isCompleted || ++stepsDone < stepsToComplete) return;
    Vibrate();
    isCompleted = true;
    OnMissionCompleted.Run();
    if (disableOnComplete) Owner().SetActive(false);
    if (saveNameObject) MissionProgress::MissionSave = saveNameObject->Name();
    GameState::hideIndicator = true;
    EndOfMission::OnResultsAwaited.Raise();
    EndOfMission::WinLater(*this, completedDelay);
}

void MissionTarget::MissionFail() {
    if (isCompleted) return;
    isCompleted = true;
    EndOfMission::OnEnded.Raise(false);
}

void MissionTarget::Rearm() {
    if (isCompleted && disableOnComplete) Owner().SetActive(true);
    isCompleted = false;
    stepsDone = 0;
}

void RegisterMissionTarget(TypeRegistry& types) { AddComponent<MissionTarget>(types, "Game.MissionTarget"); }

}  // namespace Game
