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

/// Hides what stands between a camera and the car or person that it follows: a bus that waits behind, a house
/// beside which he turns.
class ClearSight {
public:
    /// `own` is the car's body; a person has none.
    void Keep(const Vector3& camera, const Vector3& car, const Body* own, double now);
    void End();  ///< shows them all again

private:
    struct View {
        WeakRef<MeshView> look;
        float goneFrom;  ///< before
    };
    struct Hidden {
        WeakRef<SceneObject> thing;
        std::vector<View> views;
        double until;
    };
    void Hide(SceneObject& thing, double until);
    static void Show(const Hidden& hidden);

    std::vector<Hidden> hidden;
    double nextLook = 0;
};

}  // namespace Game
