#pragma once

#include <array>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
class MeshView;
}  // namespace platform

namespace Game {

/// Lets fade what stands between a camera and the car or person that it follows: a bus that waits behind, a
/// tree that he has felled, a house beside which he turns.
class ClearSight {
public:
    /// `own` is the car's body; a person has none.
    void Keep(const Vector3& camera, const Vector3& followed, const Body* own, double now);
    void End();  ///< shows them all again

private:
    struct Faded {
        std::vector<WeakRef<MeshView>> looks;
        double until;
    };
    /// From the middle of what is followed to its sides, so close that no trunk stands between them.
    using Sights = std::array<Vector3, 5>;
    void FadeVehicles(const Vector3& camera, const Sights& sights, const Body* own);
    void FadeThings(const Vector3& camera, const Sights& sights);
    void FadeParts(const Vector3& camera, const Vector3& followed);
    void Fade(const std::vector<MeshView*>& looks);
    static void Show(const Faded& thing, bool isShown);

    std::vector<Faded> faded;
    double nextLook = 0, until = 0;
};

}  // namespace Game
