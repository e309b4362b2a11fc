#include "platform/render/Scenery.h"

#include "platform/render/Camera.h"

namespace platform {

Camera* Scenery::CurrentCamera() const {
    Camera* shown = nullptr;
    for (auto camera : cameras) {
        if (!shown || camera->depth >= shown->depth) shown = camera;
    }
    return shown;
}

}  // namespace platform
