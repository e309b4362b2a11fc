#pragma once

#include <optional>
#include <string_view>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"

namespace Game {

/// What a truck carries, as the HUD and the arrow that shows the way ask for it.
class Cargo {
public:
    virtual ~Cargo() = default;
    virtual float CurrentFillNormalized() const = 0;  ///< 0 to 1
    /// Where a mission of that type wants the truck next; none: where the mission itself leads.
    virtual std::optional<Vector3> NextStop(std::string_view missionType) const = 0;
};

}  // namespace Game
