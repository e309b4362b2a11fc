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
    constexpr float Fading = 0.2f;  // of that distance, until only the simpler one is left
    auto fades = quality != PictureQuality::Low;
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
        auto away = (distance - bounds.radius) / detail;
        auto past = (away / view->farFrom - 1) / Fading;
        if (!fades || !view->farMesh || past <= 0 || past >= 1) {
            seen.push_back({view, &view->Shown(away), distance, seenBy});
            continue;
        }
        // Only one of them throws shadows.
        auto isFar = past > 0.5f;
        auto onScreen = seenBy & 1;
        if (onScreen || !isFar)
            seen.push_back({view, &view->Shown(), distance, isFar ? onScreen : seenBy, 1 - past});
        if (onScreen || isFar)
            seen.push_back({view, &view->farMesh, distance, isFar ? seenBy : onScreen, past - 1});
    }
}

}  // namespace platform
