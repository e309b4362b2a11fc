#pragma once

#include <optional>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

namespace Game {

/// Tells how much of a mission's work is done. Implemented by the component that the player works on, for
/// example a building that he demolishes.
class MissionProgressInterface {
public:
    virtual ~MissionProgressInterface() = default;
    /// The share of the work that is done, 0 to 1. `missionType` selects the kind of work, for example
    /// "demolition" or "transport_rubble", see MissionDetails::missionType.
    virtual float GetMissionProgress(std::string_view missionType) const = 0;

    /// The place nearest to `from` where work is left. Empty if the work has no particular place.
    virtual std::optional<Vector3> NearestLeft(const Vector3& /*from*/) const { return {}; }
};

}  // namespace Game
