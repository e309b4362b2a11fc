#pragma once

#include <optional>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

namespace Game {

/// The load of a truck. The HUD shows how full the truck is, and an arrow that leads to its next stop.
class Cargo {
public:
    virtual ~Cargo() = default;
    virtual float CurrentFillNormalized() const = 0;  ///< 0 to 1
    /// The next place for the truck in a mission of this type. Empty if the arrow should show
    /// the mission's own goal.
    virtual std::optional<Vector3> NextStop(std::string_view missionType) const = 0;
};

}  // namespace Game
