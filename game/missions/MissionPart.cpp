#include "game/missions/MissionPart.h"

#include "game/base/Show.h"

namespace Game {

void MissionPart::Describe(TypeBuilder<MissionPart>& type) {
    type.Field<&MissionPart::OnActivateMissionPartEvent>()
        .Field<&MissionPart::OnCompleteMissionPartEvent>()
        .Field<&MissionPart::activateGOsWhenMissionPartActivated>()
        .Field<&MissionPart::disableGOsWhenMissionPartCompleted>()
        .Field<&MissionPart::partIndex>()
        .Method("Activate", &MissionPart::Activate)
        .Method("Complete", &MissionPart::Complete);
}

void MissionPart::Activate() {
    OnActivateMissionPartEvent.Run();
    SetAllActive(activateGOsWhenMissionPartActivated, true);
}

void MissionPart::Complete() {
    OnCompleteMissionPartEvent.Run();
    SetAllActive(disableGOsWhenMissionPartCompleted, false);
}

void RegisterMissionPart(TypeRegistry& types) { AddComponent<MissionPart>(types, "Game.MissionPart"); }

}  // namespace Game
