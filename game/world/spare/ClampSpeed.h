#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
}

namespace Game {

/// Lets the body beside it get no faster.
class ClampSpeed : public Component {
public:
    static void Describe(TypeBuilder<ClampSpeed>& type);

    Ref<Body> rigidbody;
    float maxVelocityKMH = 60;
    float mgn = 0;  ///< km/h that it was left with

    void OnFrame() override;
};

}  // namespace Game
