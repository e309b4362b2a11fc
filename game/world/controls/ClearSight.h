#pragma once

#include <array>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/render/MeshView.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
}  // namespace platform

namespace Game {

/// Fades out what stands between a camera and the car or person that it follows, for example a bus that waits
/// behind the player's car, or the corner of a house.
class ClearSight {
public:
    /// Call in each frame. `own` is the body of the followed car, or null for a person. `now` is the game
    /// time in seconds.
    void Keep(const Vector3& camera, const Vector3& followed, const Body* own, double now);
    void End();  ///< shows everything again

private:
    struct Faded {
        WeakRef<MeshView> look;
        double until;
    };
    /// Points across the followed car or person that the camera has to see. They are so close together that
    /// no tree trunk fits between them.
    using Sights = std::array<Vector3, 5>;
    void FadeVehicles(const Vector3& camera, const Sights& sights, const Body* own);
    void FadeThings(const Vector3& camera, const Sights& sights, const Body* own);
    void FadeParts(const Vector3& camera, const Vector3& followed);
    void Fade(const std::vector<MeshView*>& looks, float staysBelow = MeshView::Nowhere);
    static void Show(const Faded& part);

    std::vector<Faded> faded;
    double nextLook = 0, until = 0;
};

}  // namespace Game
