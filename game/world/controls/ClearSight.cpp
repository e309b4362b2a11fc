#include "game/world/controls/ClearSight.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "game/base/LayerMasks.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"

namespace Game {

void ClearSight::Keep(const Vector3& camera, const Vector3& car, const Body* own, double now) {
    constexpr double BetweenLooks = 0.1;  // seconds: what is hidden fades for longer
    constexpr double Lasts = 0.3;         // who stands at the edge doesn't flicker
    if (now < nextLook) return;
    nextLook = now + BetweenLooks;
    auto way = camera - car;
    Ray sight{car, Normalized(way), way.Length()};
    for (auto& hit : Physics::Current().CastAll(sight, MaskOf("Vehicle") | MaskOf("Vehicles"))) {
        auto vehicle = hit.collider->AttachedTo();
        if (vehicle && vehicle != own) Hide(*vehicle, now + Lasts);
    }
    std::erase_if(hidden, [&](auto& each) {
        if (each.until > now) return false;
        Show(each);
        return true;
    });
}

void ClearSight::End() {
    for (auto& each : hidden) Show(each);
    hidden.clear();
    nextLook = 0;
}

void ClearSight::Hide(Body& vehicle, double until) {
    auto known = std::ranges::find(hidden, &vehicle, [](auto& each) { return each.vehicle.Get(); });
    if (known != hidden.end()) {
        known->until = until;
        return;
    }
    auto& added = hidden.emplace_back(Hidden{&vehicle, {}, until});
    // By the distance from which nothing is seen of them, so that they come and go softly.
    constexpr auto Nowhere = -std::numeric_limits<float>::infinity();
    for (auto look : vehicle.Owner().FindAllBelow<MeshView>(true))
        added.views.push_back({look, std::exchange(look->goneFrom, Nowhere)});
}

void ClearSight::Show(const Hidden& hidden) {
    for (auto& [look, goneFrom] : hidden.views) {
        if (look) look->goneFrom = goneFrom;
    }
}

}  // namespace Game
