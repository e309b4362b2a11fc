#pragma once

#include <vector>

#include "platform/core/Reachable.h"

namespace platform {

class Camera;
class Light;
class MeshView;

/// What can be seen right now: cameras, lights and meshes enter as they are enabled and leave as they are
/// disabled, so the window need not search the scenes.
class Scenery : public Reachable<Scenery> {
public:
    Camera* CurrentCamera() const;  ///< the one to look through; none without any
    Light* CurrentLight() const { return lights.empty() ? nullptr : lights.back(); }
    const std::vector<MeshView*>& Meshes() const { return meshes; }  ///< in no order

private:
    friend class Camera;
    friend class Light;
    friend class MeshView;

    std::vector<Camera*> cameras;
    std::vector<Light*> lights;
    std::vector<MeshView*> meshes;
};

}  // namespace platform
