#include "game/missions/MissionStage.h"

#include <algorithm>

#include "game/base/PlaySound.h"
#include "game/base/Rounding.h"
#include "game/base/Show.h"
#include "game/missions/IMissionScreens.h"
#include "game/missions/Mission.h"
#include "game/missions/MissionController.h"
#include "game/missions/MissionPart.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/city/ChangingPart.h"
#include "game/world/city/Daylight.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/pictures/Picture.h"
#include "platform/render/Camera.h"
#include "platform/scene/World.h"

namespace Game {

using Page = IMissionScreens::Page;

static const std::string Day = "day";

void MissionStage::Describe(TypeBuilder<MissionStage>& type) {
    type.Field<&MissionStage::original>()
        .Field<&MissionStage::hour>()
        .Field<&MissionStage::hint>()
        .Field<&MissionStage::speaker>()
        .Method("Prepare", &MissionStage::Prepare)
        .Method("Say", &MissionStage::Say)
        .Method("Change", &MissionStage::Change)
        .Method("ExplainFailure", &MissionStage::ExplainFailure)
        .Method("Pay", &MissionStage::Pay)
        .Method("StopTraffic", &MissionStage::StopTraffic)
        .Method("ResumeTraffic", &MissionStage::ResumeTraffic)
        .Method("End", &MissionStage::End);
}

/// Copies `original`, and switches off the checkpoints outside the mission: otherwise they would replace the
/// mission's own when the player passes them. MissionController::MissionCompleted() switches them on again.
void MissionStage::Prepare() {
    Clear();
    if (auto missions = MissionController::Ins->Get()) SetActive(missions->missionsTriggerSavesParent, false);
    auto mission = Find<Mission>();
    if (!original || !mission) return;
    played = World().Copy(*original, &Owner());
    mission->missionParts.clear();
    for (auto part : played->FindAllBelow<MissionPart>(true)) mission->missionParts.emplace_back(part);
    for (auto vehicle : played->FindAllBelow<VehicleSync>(true)) vehicles.emplace_back(vehicle);
    played->SetActive(true);
}

bool MissionStage::Needs(const VehicleSync& vehicle) {
    return std::ranges::any_of(vehicle.World().FindAll<MissionStage>(), [&](auto stage) {
        return std::ranges::any_of(stage->vehicles, [&](auto& own) { return own.Get() == &vehicle; });
    });
}

void MissionStage::Say(std::string key) { speaking = StartRoutine(Speak(*this, std::move(key))); }

/// Waits until the description and the menu are closed, because they would hide the hint.
Routine MissionStage::Speak(MissionStage& stage, std::string key) {
    co_yield NextFrame();  // the description opens in this frame
    co_yield IMissionScreens::Instance->IsClosed(Page::Description);
    co_yield IMissionScreens::Instance->IsVisible(Page::Game);
    if (stage.IsPlayed()) OnHint.Raise(key, stage.speaker);
}

/// The player can still use the mission's things when it is over, for example drive its car.
bool MissionStage::IsPlayed() const { return Owner().IsActive() && MissionController::IsMissionInitialized; }

void MissionStage::Change(std::string name) {
    for (auto part : World().FindAll<ChangingPart>(true)) {
        if (part->name != name) continue;
        part->Show(true);
        changed.emplace_back(part);
    }
}

/// Replaces the text that explains why the mission failed. The original text returns when the scene is
/// reloaded after the failure.
void MissionStage::ExplainFailure(std::string key) {
    auto missions = IsPlayed() ? MissionController::Ins->Get() : nullptr;
    auto details = missions ? missions->GetMissionDetails(MissionController::CurrentMission) : nullptr;
    if (details) details->failTextKey = std::move(key);
}

void MissionStage::Pay(int32_t amount) {
    auto missions = MissionController::Ins->Get();
    if (!missions) return;
    missions->prize = WholePart(RoundTo(static_cast<float>(amount) * Player::EarningsMultiplier(), 1));
    PlaySound("take_money");
}

void MissionStage::StopTraffic() { traffic.Take(); }
void MissionStage::ResumeTraffic() { traffic.Release(); }

void MissionStage::End() {
    traffic.Release();
    if (!ending.IsRunning()) ending = StartRoutine(EndView(*this));
}

Routine MissionStage::EndView(MissionStage& stage) {
    co_yield IMissionScreens::Instance->IsVisible(Page::Results);
    co_yield IMissionScreens::Instance->IsClosed(Page::Results);
    stage.ShowHour(Day);
    for (auto camera : stage.Owner().FindAllBelow<Camera>()) camera->SetEnabled(false);
}

void MissionStage::ShowHour(const std::string& name) const {
    if (auto daylight = World().FindAny<Daylight>()) daylight->ShowHour(name);
}

void MissionStage::OnEnable() {
    ShowHour(hour);
    if (!hint.empty()) Say(hint);
}

void MissionStage::OnDisable() {
    OnHint.Raise(std::string(), nullptr);
    if (hour != Day && ending.IsRunning()) ShowHour(Day);
    Clear();
}

void MissionStage::Clear() {
    traffic.Release();
    for (auto& part : std::exchange(changed, {})) {
        if (part) part->Show(false);
    }
    auto streets = TrafficController::Instance->Get();
    for (auto& vehicle : std::exchange(vehicles, {})) {
        if (!vehicle || (played && vehicle->Owner().IsBelow(*played))) continue;
        if (vehicle->HasOwnDriver() && !vehicle->isPlayerInside()) {
            vehicle->Owner().Destroy();
        } else if (streets) {
            streets->NoteTaken(*vehicle);
        }
    }
    if (!played) return;
    // Deactivate it first: Destroy() only works at the end of the frame, and until then the old objects would
    // collide with those of the next mission.
    played->SetActive(false);
    played->Destroy();
    played = nullptr;
}

void RegisterMissionStage(TypeRegistry& types) { AddComponent<MissionStage>(types, "Game.MissionStage"); }

}  // namespace Game
