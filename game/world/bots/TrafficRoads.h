#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "game/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"

namespace Game {

struct TrafficLane {
    static void Describe(TypeBuilder<TrafficLane>& type);
    float speed = 50;                 ///< km/h that is allowed
    std::vector<int32_t> next;        ///< lanes that it leads to
    std::vector<Vector3> points;      ///< along its middle
    std::optional<int32_t> junction;  ///< that it leads through
    std::optional<int32_t> phase;     ///< of that one's lights; lanes of the same phase are green together
};

/// All lanes of a place. The traffic reads them from a file, so that a city's streets say where cars go.
struct TrafficRoads {
    static void Describe(TypeBuilder<TrafficRoads>& type);
    std::vector<TrafficLane> lanes;

    bool IsGreen(const TrafficLane& lane, double time) const;
};

}  // namespace Game
