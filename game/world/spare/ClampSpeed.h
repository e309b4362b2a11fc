#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
}

namespace Game {

/// Limits the speed of `rigidbody`. If that field is null, the Body on the same object is used.
class ClampSpeed : public Component {
public:
    static void Describe(TypeBuilder<ClampSpeed>& type);

    Ref<Body> rigidbody;
    float maxVelocityKMH = 60;
    float mgn = 0;  ///< speed after limiting it, in km/h

    void OnFrame() override;
};

}  // namespace Game
