#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
class MeshView;
}  // namespace platform

namespace Game {

/// Hides the vehicles that stand between a camera and the car or person that it follows, like a bus that waits behind.
class ClearSight {
public:
    void Keep(const Vector3& camera, const Vector3& car, const Body* own, double now);
    void End();  ///< shows them all again

private:
    struct View {
        WeakRef<MeshView> look;
        float goneFrom;  ///< before
    };
    struct Hidden {
        WeakRef<Body> vehicle;
        std::vector<View> views;
        double until;
    };
    void Hide(Body& vehicle, double until);
    static void Show(const Hidden& hidden);

    std::vector<Hidden> hidden;
    double nextLook = 0;
};

}  // namespace Game
