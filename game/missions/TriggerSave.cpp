#include "game/missions/TriggerSave.h"

#include "game/missions/MissionController.h"
#include "game/missions/MissionGenericBase.h"
#include "game/missions/TriggerGame.h"

namespace Game {

void TriggerSave::Describe(TypeBuilder<TriggerSave>& type) { type.Field<&TriggerSave::layerMask>(); }

void TriggerSave::Save(const Collider& body) {
    auto missions = MissionController::Ins->Get();
    // An endless mission always restarts at its own checkpoint, so don't replace that one.
    if (missions && missions->currentGenericMission && MissionController::IsMissionInitialized) return;
    if (TriggerGame::IsIn(layerMask, body) && TriggerGame::IsPlayer(body.Owner()))
        MissionController::MissionSave = Owner().Name();
}

void RegisterTriggerSave(TypeRegistry& types) { AddComponent<TriggerSave>(types, "Game.TriggerSave"); }

}  // namespace Game
