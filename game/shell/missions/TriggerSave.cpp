#include "game/shell/missions/TriggerSave.h"

#include "game/shell/missions/MissionController.h"
#include "game/shell/missions/TriggerGame.h"

namespace Game {

void TriggerSave::Describe(TypeBuilder<TriggerSave>& type) { type.Field<&TriggerSave::layerMask>(); }

void TriggerSave::Save(const Collider& body) {
    if (TriggerGame::IsIn(layerMask, body) && TriggerGame::IsPlayer(body.Owner()))
        MissionController::MissionSave = Owner().Name();
}

void RegisterTriggerSave(TypeRegistry& types) { AddComponent<TriggerSave>(types, "Game.TriggerSave"); }

}  // namespace Game
