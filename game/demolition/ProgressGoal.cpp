#include "game/demolition/ProgressGoal.h"

#include <algorithm>

#include "game/missions/MissionPath.h"
#include "game/missions/MissionProgressInterface.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "platform/core/TypeSource.h"

namespace Game {

void ProgressGoal::Describe(TypeBuilder<ProgressGoal>& type) {
    type.Field<&ProgressGoal::progressOf>()
        .Field<&ProgressGoal::missionType>()
        .Field<&ProgressGoal::machines>()
        .Field<&ProgressGoal::OnReachedEvent>();
}

MissionProgressInterface* ProgressGoal::Progress() const {
    return progressOf ? progressOf->Find<MissionProgressInterface>() : nullptr;
}

bool ProgressGoal::IsReached() const {
    auto isDriven = [](auto& machine) { return machine && machine->isDriverInside(); };
    if (std::ranges::any_of(machines, isDriven)) return true;
    return Progress() && Progress()->GetMissionProgress(missionType) >= 1;
}

/// If the player has to drive a machine: its current position. If he has to demolish a house: the nearest
/// part that still stands, because the middle of a house is empty long before its last wall falls.
std::optional<Vector3> ProgressGoal::Place() const {
    if (!machines.empty() && machines.front()) return machines.front()->Owner().Position();
    auto player = Player::Instance->Get();
    return player && Progress() ? Progress()->NearestLeft(player->Owner().Position()) : std::nullopt;
}

void ProgressGoal::Lead() const {
    auto way = Owner().FindBelow<MissionPath>();
    auto place = way ? Place() : std::nullopt;
    if (place) way->Owner().SetPosition(*place);
}

Routine ProgressGoal::Wait(ProgressGoal& goal) {
    constexpr float Pause = 0.25f;
    do {
        goal.Lead();
        co_yield Seconds(Pause);
    } while (!goal.IsReached());
    goal.OnReachedEvent.Run();
}

void RegisterProgressGoal(TypeRegistry& types) { AddComponent<ProgressGoal>(types, "Game.ProgressGoal"); }

}  // namespace Game
