#include "game/missions/TriggerReset.h"

#include "game/missions/EndOfMission.h"
#include "game/missions/MissionController.h"
#include "game/missions/TriggerGame.h"

namespace Game {

void TriggerReset::Describe(TypeBuilder<TriggerReset>& type) {
    type.Field<&TriggerReset::layerMask>().Field<&TriggerReset::delay>().Field<&TriggerReset::explanation>();
}

void TriggerReset::OnEnter(Collider& body) {
    if (called || !TriggerGame::IsIn(layerMask, body) || !TriggerGame::IsPlayer(body.Owner())) return;
    called = true;
    auto missions = MissionController::Ins->Get();
    auto details = missions ? missions->GetCurrentMissionDetails() : nullptr;
    if (details && !explanation.empty()) details->failTextKey = explanation;
    EndOfMission::Decide(false);
    StartRoutine(Fail(*this));
}

Routine TriggerReset::Fail(TriggerReset& self) {
    co_yield Seconds(self.delay);
    self.called = false;
    EndOfMission::OnEnded.Raise(false);
}

void RegisterTriggerReset(TypeRegistry& types) { AddComponent<TriggerReset>(types, "Game.TriggerReset"); }

}  // namespace Game
