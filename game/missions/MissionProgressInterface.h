#pragma once

#include <optional>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

namespace Game {

/// Where the progress of a mission comes from, when it is no matter of targets: a building, a road.
class MissionProgressInterface {
public:
    virtual ~MissionProgressInterface() = default;
    virtual float GetMissionProgress(std::string_view missionType) const = 0;  ///< 0 to 1

    /// Of what is left to do there, what is nearest to somebody. None: all of it is in one place.
    virtual std::optional<Vector3> NearestLeft(const Vector3& /*from*/) const { return {}; }
};

}  // namespace Game
