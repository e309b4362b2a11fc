#pragma once

#include <optional>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

namespace Game {

/// What a truck carries, for those who lead the player.
class ITruckLoad {
public:
    virtual ~ITruckLoad() = default;
    virtual float CurrentFillNormalized() const = 0;
    /// Where it has to go next in a mission of that type; none: where the mission says.
    virtual std::optional<Vector3> NextPlace(std::string_view missionType) const = 0;
};

}  // namespace Game
