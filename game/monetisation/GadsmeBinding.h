#pragma once

#include "game/base/SceneSingleton.h"

namespace platform {
class Camera;
}

namespace Game {

/// The advertisements on the city's boards. They count as seen through this camera.
class GadsmeBinding : public SceneSingleton<GadsmeBinding> {
public:
    static void Describe(TypeBuilder<GadsmeBinding>&) {}

    void SetGadsmeCamera(Camera* value) { camera = value; }

    void OnCreate() override;

private:
    ScopedConnection cameras;
    WeakRef<Camera> camera;
};

}  // namespace Game
