#include "game/world/controls/ClearSight.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "game/base/LayerMasks.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"

namespace Game {

void ClearSight::Keep(const Vector3& camera, const Vector3& car, const Body* own, double now) {
    constexpr double BetweenLooks = 0.1;  // seconds: what is hidden fades for longer
    constexpr double Lasts = 0.3;         // who stands at the edge doesn't flicker
    if (now < nextLook) return;
    nextLook = now + BetweenLooks;
    auto vehicles = MaskOf("Vehicle") | MaskOf("Vehicles");
    auto things = vehicles | LayerMask(1) << Layers::Default;
    // Metres, of what must be seen. Were it wider than a person, the fence that stops him would be gone, too.
    auto halfWidth = own ? 1.0f : 0.25f;
    auto across = Normalized(Cross({0, 1, 0}, camera - car)) * halfWidth;
    for (auto& side : {Vector3(), across, -across}) {
        auto way = camera - car - side;
        for (auto& hit : Physics::Current().CastAll({car + side, Normalized(way), way.Length()}, things)) {
            auto body = hit.collider->AttachedTo();
            if (body && body == own) continue;
            auto& object = hit.collider->Owner();
            if (body && IsOn(vehicles, object)) {
                Hide(body->Owner(), now + Lasts);
            } else if (auto model = object.FindUpward<ModelView>()) {
                Hide(model->Owner(), now + Lasts);
            }
        }
    }
    // Of a house that comes down only what is in the way: who breaks it wants to see it.
    constexpr float Around = 2.2f;  // metres, of a machine
    auto back = camera - car;
    for (auto away = Around; away < back.Length(); away += Around) {
        auto place = car + Normalized(back) * away;
        for (auto part : Physics::Current().Within(place, Around, MaskOf("Demolition")))
            Hide(part->Owner(), now + Lasts);
    }
    // Through one that passes right beside the camera, one would look from inside.
    constexpr float Beside = 0.8f;  // metres
    for (auto near : Physics::Current().Within(camera, Beside, vehicles)) {
        auto vehicle = near->AttachedTo();
        if (vehicle && vehicle != own) Hide(vehicle->Owner(), now + Lasts);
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

void ClearSight::Hide(SceneObject& thing, double until) {
    auto known = std::ranges::find(hidden, &thing, [](auto& each) { return each.thing.Get(); });
    if (known != hidden.end()) {
        known->until = until;
        return;
    }
    auto& added = hidden.emplace_back(Hidden{&thing, {}, until});
    // By the distance from which nothing is seen of them, so that they come and go softly.
    constexpr auto Nowhere = -std::numeric_limits<float>::infinity();
    for (auto look : thing.FindAllBelow<MeshView>(true))
        added.views.push_back({look, std::exchange(look->goneFrom, Nowhere)});
}

void ClearSight::Show(const Hidden& hidden) {
    for (auto& [look, goneFrom] : hidden.views) {
        if (look) look->goneFrom = goneFrom;
    }
}

}  // namespace Game
