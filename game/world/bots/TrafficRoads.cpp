#include "game/world/bots/TrafficRoads.h"

#include <cmath>

#include "platform/core/TypeRegistry.h"

namespace Game {

void TrafficLane::Describe(TypeBuilder<TrafficLane>& type) {
    type.Field<&TrafficLane::speed>()
        .Field<&TrafficLane::next>()
        .Field<&TrafficLane::points>()
        .Field<&TrafficLane::junction>()
        .Field<&TrafficLane::phase>();
}

void TrafficRoads::Describe(TypeBuilder<TrafficRoads>& type) { type.Field<&TrafficRoads::lanes>(); }

bool TrafficRoads::IsGreen(const TrafficLane& lane, double time) const {
    constexpr double Phase = 10, Clearing = 2;  // seconds
    constexpr int Phases = 2;
    if (!lane.phase) return true;
    auto inCycle = std::fmod(time + 3.7 * lane.junction.value_or(0), Phase * Phases);
    return static_cast<int>(inCycle / Phase) == *lane.phase % Phases &&
           std::fmod(inCycle, Phase) < Phase - Clearing;
}

void RegisterTrafficRoads(TypeRegistry& types) { types.Add<TrafficRoads>("Game.TrafficRoads"); }

}  // namespace Game
