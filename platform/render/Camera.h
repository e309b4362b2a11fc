#pragma once

#include "platform/core/Math.h"
#include "platform/scene/Component.h"

namespace platform {

class Scenery;

/// Sees the scene from its object's place, along its forward axis.
class Camera : public Component {
public:
    static void Describe(TypeBuilder<Camera>& type);

    float fieldOfView = 60;                 ///< degrees from the lower to the upper edge
    float nearest = 0.1f, farthest = 1000;  ///< metres
    Color background{0.1f, 0.12f, 0.16f, 1};

    Matrix4 FromWorld(float aspect) const;  ///< to the screen: x and y from -1 to 1, before the division by w

    void OnEnable() override;
    void OnDisable() override;

private:
    Scenery* scenery = nullptr;  ///< that it is part of
};

}  // namespace platform
