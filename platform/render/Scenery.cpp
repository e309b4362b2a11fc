#include "platform/render/Scenery.h"

#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "platform/scene/SceneObject.h"

namespace platform {

Camera* Scenery::CurrentCamera() const {
    Camera* shown = nullptr;
    for (auto camera : All<Camera>()) {
        if (!shown || camera->depth >= shown->depth) shown = camera;
    }
    return shown;
}

void Scenery::FindSeen(std::span<const Sight> sights, std::vector<SeenView>& seen) const {
    // of the distance at which simpler meshes will do
    auto detail = (quality == PictureQuality::Low ? 0.5f : 1) * settings.detail;
    for (auto view : meshes) {
        auto bounds = view->Around();
        auto distance = sights[0].DistanceTo(bounds.center);
        auto layer = LayerMask(1) << view->Owner().Layer();
        uint32_t seenBy = 0;
        for (size_t at = 0; at < sights.size(); ++at) {
            auto& sight = sights[at];
            auto isWorthIt = bounds.radius > sight.leastSize * distance && sight.layers & layer;
            if (isWorthIt && sight.Meets(bounds)) seenBy |= 1u << at;
        }
        if (seenBy == 0) continue;
        seen.push_back({view, &view->Shown((distance - bounds.radius) / detail), distance, seenBy});
    }
}

}  // namespace platform
