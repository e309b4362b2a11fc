#include "platform/render/Scenery.h"

#include <algorithm>

#include "platform/core/Clock.h"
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

/// Returns a bit mask for SeenView::seenBy: bit n is set if frustums[n] shows the view.
static uint32_t SeenBy(std::span<const Frustum> frustums, const MeshView& view, const Bounds& bounds,
                       float distance) {
    auto layer = LayerMask(1) << view.Owner().Layer();
    uint32_t seenBy = 0;
    for (size_t at = 0; at < frustums.size(); ++at) {
        auto& frustum = frustums[at];
        if (frustum.onlyStill && view.role != MeshView::Role::Still) continue;
        auto isWorthIt = bounds.radius > frustum.leastSize * distance && frustum.layers & layer;
        if (isWorthIt && frustum.Intersects(bounds)) seenBy |= 1u << at;
    }
    return seenBy;
}

void Scenery::FindSeen(std::span<const Frustum> frustums, std::vector<SeenView>& seen) const {
    auto& clock = Clock::Current();
    // Factor for MeshView::farFrom, the distance at which simpler meshes take over.
    auto detail = (quality == PictureQuality::Low ? 0.5f : 1) * settings.detail;
    for (auto view : meshes) {
        auto bounds = view->Around();
        auto distance = frustums[0].DistanceTo(bounds.center);
        auto seenBy = SeenBy(frustums, *view, bounds, distance);
        auto body = view->fadesWith.Get();
        auto left = body ? body->FadeNearCamera(frustums[0].DistanceTo(body->Around().center), clock)
                         : view->FadeNearCamera(distance, clock);
        auto room = std::min(left, view->presence);
        if (room <= 0 && view->staysBelow == MeshView::Nowhere) seenBy &= ~1u;
        if (view->presence <= 0) seenBy = 0;  // an invisible mesh throws no shadow either
        if (seenBy == 0) continue;
        auto onScreen = seenBy & 1;
        auto& whole = view->wholeBounds.radius > 0 ? view->wholeBounds : bounds;
        auto away = frustums[0].DistanceTo(whole.center) - whole.radius;
        auto share = view->ChangeLook(view->LookFrom(away, detail), onScreen != 0, clock);
        auto& shown = view->ShownAs(view->look);
        // If the mesh is partly faded, its level of detail changes at once: two fades can't be combined in
        // SeenView::share.
        if (share >= 1 || room < 1) {
            seen.push_back({view, &shown, distance, seenBy, room});
            continue;
        }
        // Only the new mesh throws shadows; the old one is drawn for the camera alone.
        seen.push_back({view, &shown, distance, seenBy, share});
        seen.push_back({view, &view->ShownAs(view->lookBefore), distance, onScreen, -share});
    }
}

}  // namespace platform
