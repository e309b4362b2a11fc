#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/Body.h"

namespace Game {

/// Saves computing time for parts that fell off a house. The physics simulates a heap of touching bodies as a
/// whole, as long as a single one of them moves. Therefore the Body of a part that has been calm for a moment
/// is disabled: the part is then static like a wall and costs nothing. The Body is enabled again when the
/// player drives near, or when the part loses its support.
///
///     standing ──Free()──▶ falling ──calm──▶ set down ──vehicle near, or no support──▶ falling
class LooseParts {
public:
    void Free(Body& part, const Vector3& houseMiddle);
    /// Call before each physics step, with the position of the player's vehicle, or null if he doesn't drive.
    void Step(const Vector3* vehicle);

    size_t Falling() const { return falling.size(); }
    size_t SetDown() const { return resting.size(); }

private:
    struct Part {
        WeakRef<Body> body;
        int calm = 0;  ///< number of steps without much movement
    };
    void SetDownCalmOnes();
    void LookBelow();
    void PickUpAround(const Vector3& vehicle);
    void PickUp(size_t place);

    std::vector<Part> falling;
    std::vector<WeakRef<Body>> resting;
    /// A quick check by LookBelow() is spread over this many physics steps, which take half a second. After
    /// them, each part in `resting` has been checked once.
    static constexpr size_t SearchSteps = 25;
    size_t lastChecked = 0;  ///< index in `resting` of the part that was checked last
    /// Number of steps for which LookBelow() still checks many parts per step. At 0, it checks one part per
    /// step.
    size_t quickCheckSteps = 0;
};

}  // namespace Game
