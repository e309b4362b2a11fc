#pragma once

#include <optional>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

namespace Game {

/// Implemented by components whose state is the progress of a mission, for example a building that the player
/// demolishes.
class MissionProgressInterface {
public:
    virtual ~MissionProgressInterface() = default;
    virtual float GetMissionProgress(std::string_view missionType) const = 0;  ///< 0 to 1

    /// The place nearest to `from` where work is left. Empty if the work has no particular place.
    virtual std::optional<Vector3> NearestLeft(const Vector3& /*from*/) const { return {}; }
};

}  // namespace Game
