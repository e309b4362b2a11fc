#include "game/demolition/ProgressGoal.h"

#include <algorithm>

#include "game/missions/MissionProgressInterface.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "platform/core/TypeSource.h"

namespace Game {

void ProgressGoal::Describe(TypeBuilder<ProgressGoal>& type) {
    type.Field<&ProgressGoal::progressOf>()
        .Field<&ProgressGoal::missionType>()
        .Field<&ProgressGoal::machines>()
        .Field<&ProgressGoal::OnReachedEvent>();
}

bool ProgressGoal::IsReached() const {
    auto isDriven = [](auto& machine) { return machine && machine->isDriverInside(); };
    if (std::ranges::any_of(machines, isDriven)) return true;
    auto progress = progressOf ? progressOf->Find<MissionProgressInterface>() : nullptr;
    return progress && progress->GetMissionProgress(missionType) >= 1;
}

Routine ProgressGoal::Wait(ProgressGoal& goal) {
    constexpr float Pause = 0.25f;
    do {
        co_yield Seconds(Pause);
    } while (!goal.IsReached());
    goal.OnReachedEvent.Run();
}

void RegisterProgressGoal(TypeRegistry& types) { AddComponent<ProgressGoal>(types, "Game.ProgressGoal"); }

}  // namespace Game
