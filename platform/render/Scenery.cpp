#include "platform/render/Scenery.h"

#include <algorithm>
#include <utility>

#include "platform/core/Clock.h"
#include "platform/render/Camera.h"
#include "platform/render/SkinnedView.h"
#include "platform/scene/SceneObject.h"

namespace platform {

Camera* Scenery::CurrentCamera() const {
    Camera* shown = nullptr;
    for (auto camera : All<Camera>()) {
        if (!shown || camera->depth >= shown->depth) shown = camera;
    }
    return shown;
}

/// How much is left of somebody who may not hide what the camera is there for.
static float ShareBeforeCamera(const MeshView& view, float distance) {
    constexpr float Gone = 2, Whole = 3.4f;  // metres
    if (distance >= Whole) return 1;
    auto figure = dynamic_cast<const SkinnedView*>(&view);
    return figure && figure->makesRoom ? (distance - Gone) / (Whole - Gone) : 1;
}

/// A look that changes before the player's eyes makes room for the next one within a moment; what was out of
/// sight has the right one at once.
void Scenery::FindSeen(std::span<const Sight> sights, std::vector<SeenView>& seen) const {
    constexpr float Fading = 0.4f;  // seconds
    auto& clock = Clock::Current();
    auto now = clock.UnscaledTime();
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
        auto room = ShareBeforeCamera(*view, distance);
        if (room <= 0) seenBy &= ~1u;
        if (seenBy == 0) continue;
        auto look = view->LookFrom(distance - bounds.radius, detail);
        auto onScreen = seenBy & 1;
        if (look != view->look) {
            view->lookBefore = std::exchange(view->look, look);
            view->lookSince = clock.Frame() < view->freshUntil ? now : now - Fading;
        }
        if (onScreen) view->freshUntil = clock.Frame() + 2;
        auto share = std::max(static_cast<float>(now - view->lookSince) / Fading, 0.02f);
        if (share >= 1 || !onScreen || view->lookBefore == look) {
            seen.push_back({view, &view->ShownAs(look), distance, seenBy, room});
            continue;
        }
        // Only the new one throws shadows.
        seen.push_back({view, &view->ShownAs(look), distance, seenBy, share});
        seen.push_back({view, &view->ShownAs(view->lookBefore), distance, onScreen, -share});
    }
}

}  // namespace platform
