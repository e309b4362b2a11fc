#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/Body.h"

namespace Game {

/// Keeps parts that fell off a house cheap. A heap is one heap to the physics: as long as a single stone in
/// it still rocks, all of it is worked out in each step. So a part that has been calm for a moment is set
/// down: without its Body it is scenery like any wall, and costs nothing. What the player comes near
/// with a vehicle is picked up again.
///
///     standing ──Free──▶ falling ──calm──▶ set down ──he drives near──▶ falling
class LooseParts {
public:
    void Free(Body& part, const Vector3& houseMiddle);
    void Step(const Vector3* vehicle);  ///< before each physics step; none: he doesn't drive

    size_t Falling() const { return falling.size(); }
    size_t SetDown() const { return resting.size(); }

private:
    struct Part {
        WeakRef<Body> body;
        int calm = 0;  ///< steps
    };
    void SetDownCalmOnes();
    void LookBelow();
    void PickUpAround(const Vector3& vehicle);
    void PickUp(size_t place);

    std::vector<Part> falling;
    std::vector<WeakRef<Body>> resting;
    static constexpr size_t SearchSteps = 25;  ///< half a second
    size_t looked = 0;                         ///< at which of them the next look below begins
    size_t stirred = 0;                        ///< steps for which something may still give way
};

}  // namespace Game
