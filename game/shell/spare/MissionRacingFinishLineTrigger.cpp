#include "game/shell/spare/MissionRacingFinishLineTrigger.h"

#include "game/missions/MissionGenericRacing.h"
#include "game/missions/TriggerGame.h"
#include "platform/physics/Collider.h"

namespace Game {

void MissionRacingFinishLineTrigger::Describe(TypeBuilder<MissionRacingFinishLineTrigger>& type) {
    type.Field<&MissionRacingFinishLineTrigger::OnPlayerWinEvent>()
        .Field<&MissionRacingFinishLineTrigger::OnPlayerLoseEvent>()
        .Field<&MissionRacingFinishLineTrigger::layerMask>();
}

void MissionRacingFinishLineTrigger::OnEnter(Collider& body) {
    if (triggered || !TriggerGame::IsIn(layerMask, body)) return;
    triggered = true;
    if (TriggerGame::IsPlayerInVehicle(body.Owner())) {
        OnPlayerWinEvent.Run();
    } else if (body.Owner().FindUpward<MissionRacingVehicle>()) {
        OnPlayerLoseEvent.Run();
    }
}

void RegisterMissionRacingFinishLineTrigger(TypeRegistry& types) {
    AddComponent<MissionRacingFinishLineTrigger>(types, "Game.MissionRacingFinishLineTrigger");
}

}  // namespace Game
