#include "game/world/controls/ClearSight.h"

#include <algorithm>
#include <limits>

#include "game/LayerMasks.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"

namespace Game {

void ClearSight::Keep(const Vector3& camera, const Vector3& car, const Body* own, double now) {
    constexpr double Lasts = 0.3;  // seconds: who stands at the edge doesn't flicker
    auto way = camera - car;
    Ray sight{car, Normalized(way), way.Length()};
    for (auto& hit : Physics::Current().CastAll(sight, MaskOf("Vehicle") | MaskOf("Vehicles"))) {
        auto vehicle = hit.collider->AttachedTo();
        if (vehicle && vehicle != own) Hide(*vehicle, now + Lasts);
    }
    std::erase_if(hidden, [&](auto& each) {
        if (each.until > now) return false;
        Show(each, true);
        return true;
    });
}

void ClearSight::End() {
    for (auto& each : hidden) Show(each, true);
    hidden.clear();
}

void ClearSight::Hide(Body& vehicle, double until) {
    auto known = std::ranges::find(hidden, &vehicle, [](auto& each) { return each.vehicle.Get(); });
    if (known != hidden.end()) {
        known->until = until;
        return;
    }
    auto& added = hidden.emplace_back(Hidden{&vehicle, {}, until});
    for (auto view : vehicle.Owner().FindAllBelow<MeshView>(true)) added.views.emplace_back(view);
    Show(added, false);
}

/// By the distance from which nothing is seen of them, so that they come and go softly.
void ClearSight::Show(const Hidden& hidden, bool isShown) {
    constexpr auto Far = std::numeric_limits<float>::infinity();
    for (auto& view : hidden.views) {
        if (view) view->goneFrom = isShown ? Far : -Far;
    }
}

}  // namespace Game
