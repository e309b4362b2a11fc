#include "game/missions/MissionGenericBase.h"

#include "game/base/PlaceCopy.h"
#include "game/base/Vibrate.h"
#include "game/missions/EndOfMission.h"
#include "game/missions/MissionProgress.h"

namespace Game {

void MissionGenericBase::Describe(TypeBuilder<MissionGenericBase>& type) {
    type.Field<&MissionGenericBase::missionDetails>()
        .Field<&MissionGenericBase::onActivate>()
        .Field<&MissionGenericBase::saveNameObject>()
        .Field<&MissionGenericBase::container>()
        .Field<&MissionGenericBase::variants>()
        .Field<&MissionGenericBase::stepsToComplete>()
        .Field<&MissionGenericBase::showResultsWindowDelay>()
        .Method("MissionCompleted", &MissionGenericBase::MissionCompleted)
        .Method("MissionFailed", &MissionGenericBase::MissionFailed);
}

namespace {

/// The place with the index `turn`. After the last place, the list begins again. Null if the list is empty.
SceneObject* InTurn(const std::vector<Ref<SceneObject>>& places, int32_t turn) {
    return places.empty() ? nullptr : places[static_cast<uint32_t>(turn) % places.size()].Get();
}

}  // namespace

int32_t MissionGenericBase::UsedVariants() const { return MissionProgress::UsedVariants(missionDetails.id); }
void MissionGenericBase::SetUsedVariants(int32_t value) const {
    MissionProgress::UsedVariants(missionDetails.id) = value;
}

void MissionGenericBase::ActivateMission() {
    auto turn = UsedVariants();
    if (auto save = InTurn(saveNameObject, turn)) MissionProgress::MissionSave = save->Name();
    if (container) {
        container->SetActive(true);
        if (auto variant = InTurn(variants, turn)) PutAt(*container, *variant);
    }
    onActivate.Run();
    Owner().SetActive(true);
    isCompleted = false;
    missionDetails.SetActive(true);
    missionDetails.SetCompleted(false);
}

void MissionGenericBase::MissionCompleted() {
    if (isCompleted || --stepsToComplete > 0) return;
    Vibrate();
    GameState::hideIndicator = true;
    isCompleted = true;
    EndOfMission::WinLater(*this, showResultsWindowDelay);
}

void MissionGenericBase::MissionFailed() {
    if (isCompleted) return;
    isCompleted = true;
    EndOfMission::OnEnded.Raise(false);
}

void RegisterMissionGenericBase(TypeRegistry& types) {
    AddComponent<MissionGenericBase>(types, "Game.MissionGenericBase");
}

}  // namespace Game
