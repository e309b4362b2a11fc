#include "game/world/controls/ClearSight.h"

#include <algorithm>
#include <limits>
#include <set>

#include "game/base/LayerMasks.h"
#include "game/world/city/City.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"

namespace Game {
namespace {

LayerMask Vehicles() { return MaskOf("Vehicle") | MaskOf("Vehicles"); }

std::vector<MeshView*> LooksOf(const SceneObject& whole) { return whole.FindAllBelow<MeshView>(true); }

/// Whether `solid` is a post, and stands close to the line between two places, as seen from above. A street
/// lamp or traffic light there has to fade even if it doesn't hide the player, because it hides much of the
/// street ahead of him.
bool IsPostBeside(const Collider& solid, const Vector3& from, const Vector3& to) {
    // Metres: a post's largest thickness, its smallest height, and its largest distance from the line.
    constexpr float Thickest = 0.35f, Lowest = 2, Beside = 0.5f;
    auto thickness = std::max(solid.size.x, solid.size.z);
    if (thickness > Thickest || solid.size.y < Lowest) return false;
    auto way = to - from, there = solid.WorldExtent().Center() - from;
    way.y = there.y = 0;
    auto share = std::clamp(Dot(there, way) / std::max(Dot(way, way), 1e-6f), 0.0f, 1.0f);
    return (there - way * share).Length() < Beside + thickness / 2;
}

/// All meshes of the thing that the collider belongs to, for example a house. Empty for the ground.
std::vector<MeshView*> LooksAround(const SceneObject& solid) {
    auto city = City::Ins->Get();
    auto looks = city ? city->LooksOf(solid) : std::vector<MeshView*>();
    auto model = looks.empty() ? solid.FindUpward<ModelView>() : nullptr;
    return model ? LooksOf(model->Owner()) : looks;
}

/// Whether a visible part hangs on another one, as the posts of a porch hang on their house. Such a part
/// fades without the rest of the thing.
bool IsAttached(const MeshView& look) {
    auto above = look.Owner().Parent();
    return above && above->Find<MeshView>();
}

/// Returns MeshView::staysBelow for a thing that fades. The foot of a house or wall stays visible, otherwise
/// the player would run against a wall that he can't see. Trees and everything that can fall over vanish
/// wholly. `groundHeight` is that of the ground below him.
float FootOf(const Collider& solid, const std::vector<MeshView*>& looks, float groundHeight) {
    // Metres: the foot's height, and the height above the ground at which the player runs against nothing,
    // for example the upper one of two containers.
    constexpr float Foot = 0.5f, OutOfReach = 2;
    auto isTree = looks[0]->hiddenWithin > 0;
    auto bottom = std::numeric_limits<float>::max();
    for (auto look : looks) bottom = std::min(bottom, look->Owner().Position().y);
    if (solid.AttachedTo() || isTree || bottom > groundHeight + OutOfReach) return MeshView::Nowhere;
    return std::max(bottom, groundHeight) + Foot;
}

/// Metres to each side of a vehicle's middle that must stay visible. They are much less than half of its
/// width: otherwise a house that it touches would fade, too, because window sills stick out.
float SeenHalfWidth(const Body& vehicle) {
    constexpr float Most = 0.4f, Share = 0.2f;
    float width = 0;
    for (auto part : vehicle.Colliders()) width = std::max(width, part->size.x);
    return std::min(width * Share, Most);
}

}  // namespace

void ClearSight::Keep(const Vector3& camera, const Vector3& followed, const Body* own, double now) {
    constexpr double BetweenLooks = 0.1;  // seconds between two searches for things that hide the view
    constexpr double Lasts = 0.3;         // seconds that a thing stays faded, so that it doesn't flicker
    if (now < nextLook) return;
    nextLook = now + BetweenLooks;
    until = now + Lasts;
    auto halfWidth = own ? SeenHalfWidth(*own) : 0.15f;
    auto across = Normalized(Cross({0, 1, 0}, camera - followed)) * halfWidth;
    Sights sights{followed, followed + across * 0.5f, followed - across * 0.5f, followed + across,
                  followed - across};
    FadeVehicles(camera, sights, own);
    FadeThings(camera, sights, own);
    FadeParts(camera, followed);
    std::erase_if(faded, [&](auto& part) {
        auto isOver = part.until <= now;
        if (isOver) Show(part);
        return isOver;
    });
}

void ClearSight::FadeVehicles(const Vector3& camera, const Sights& sights, const Body* own) {
    auto fade = [&](const Collider& part) {
        auto vehicle = part.AttachedTo();
        if (vehicle && vehicle != own) Fade(LooksOf(vehicle->Owner()));
    };
    for (auto& from : sights) {
        auto way = camera - from;
        for (auto& hit : Physics::Current().CastAll({from, Normalized(way), way.Length()}, Vehicles()))
            fade(*hit.collider);
    }
    // Also fade a vehicle that passes right beside the camera, or the player would see its inside. On foot,
    // the camera keeps out of vehicles that stand, see ObstacleStage::parked. If they faded, the car that he
    // has just left would vanish.
    constexpr float Beside = 0.8f;    // metres
    constexpr float Standing = 0.3f;  // m/s; a slower vehicle stands
    for (auto near : Physics::Current().Within(camera, Beside, Vehicles())) {
        auto vehicle = near->AttachedTo();
        if (own || !vehicle || vehicle->Velocity().Length() >= Standing) fade(*near);
    }
}

/// Fades houses, trees and other things. Checks their visible meshes, because roofs and tree crowns reach
/// further than their colliders. What the player stands on never fades, not even a part of it: a pier keeps
/// its railings.
void ClearSight::FadeThings(const Vector3& camera, const Sights& sights, const Body* own) {
    // Metres: how far roofs and tree crowns reach beyond their colliders, and how far below the car or person
    // the ground is searched.
    constexpr float Overhang = 3, Below = 3;
    auto things = LayerMask(1) << Layers::Default | MaskOf("Loose") | MaskOf("Fallen");
    auto middle = (camera + sights[0]) * 0.5f;
    auto reach = (camera - middle).Length() + Overhang;
    auto floor = Physics::Current().Cast({sights[0], {0, -1, 0}, Below}, things);
    auto ground = floor ? LooksAround(floor->collider->Owner()) : std::vector<MeshView*>();
    auto groundHeight = floor ? floor->point.y : sights[0].y - Below;
    // A person walks through flower boxes and brushes against window sills. These don't hide him, but the
    // whole house would fade, because they belong to it. So the lines from him to the camera begin `Above`
    // metres over his middle and `Behind` metres towards the camera. Things that can move are checked from
    // his middle.
    constexpr float Above = 0.4f, Behind = 0.2f;
    auto aside = own ? Vector3() : Vector3{0, Above, 0} + Normalized(camera - sights[0]) * Behind;
    std::set<const ModelView*> checked;
    for (auto solid : Physics::Current().Within(middle, reach, things)) {
        auto isPost = IsPostBeside(*solid, sights[0], camera);
        // Check each model only once, except for posts: a demolishable house has hundreds of colliders.
        auto model = solid->Owner().FindUpward<ModelView>();
        if (model && !checked.insert(model).second && !isPost) continue;
        auto looks = LooksAround(solid->Owner());
        if (looks.empty() || looks == ground) continue;
        auto begin = solid->AttachedTo() ? Vector3() : aside;
        auto hides = [&](auto look) {
            return std::ranges::any_of(sights,
                                       [&](auto& from) { return look->IsBetween(from + begin, camera); });
        };
        auto foot = FootOf(*solid, looks, groundHeight);
        if (isPost && std::ranges::none_of(looks, [](auto look) { return IsAttached(*look); }))
            Fade(looks, foot);
        for (auto look : looks) {
            if (!hides(look)) continue;
            auto isPart = IsAttached(*look);
            Fade(isPart ? LooksOf(look->Owner()) : looks, foot);
            if (!isPart) break;
        }
    }
    if (!own) return;
    // Vehicles pass through things that they have knocked over. Inside the followed car, such a thing fades,
    // or the leaves of a hedge would fill the cabin. Flower pots are in the same layer, but have no body.
    // They are left out, because the whole house to which they belong would fade.
    constexpr Vector3 Cabin{1.4f, 0.8f, 3}, Middle{0, 1, 0};  // metres; its size and place in the car
    auto& car = own->Owner();
    auto inside =
        Physics::Current().WithinBox(car.ToWorld().Apply(Middle), Cabin, car.Rotation(), MaskOf("Fallen"));
    for (auto fallen : inside) {
        if (fallen->AttachedTo()) Fade(LooksAround(fallen->Owner()));
    }
}

/// Fades only the parts in the way when a house is being demolished: the player wants to see the rest.
void ClearSight::FadeParts(const Vector3& camera, const Vector3& followed) {
    constexpr float Around = 2.2f;  // metres; radius of each searched sphere, about that of an excavator
    auto back = camera - followed;
    for (auto away = Around; away < back.Length(); away += Around) {
        auto place = followed + Normalized(back) * away;
        for (auto part : Physics::Current().Within(place, Around, MaskOf("Demolition")))
            Fade(LooksOf(part->Owner()));
    }
}

void ClearSight::End() {
    for (auto& part : faded) Show(part);
    faded.clear();
    nextLook = 0;
}

void ClearSight::Fade(const std::vector<MeshView*>& looks, float staysBelow) {
    for (auto look : looks) {
        auto known = std::ranges::find(faded, look, [](auto& part) { return part.look.Get(); });
        if (known == faded.end()) known = faded.insert(known, Faded{look, until});
        known->until = until;
        look->isInTheWay = true;  // set it in each check: another camera's ClearSight may have reset it
        look->staysBelow = staysBelow;
    }
}

void ClearSight::Show(const Faded& part) {
    if (part.look) part.look->isInTheWay = false;
}

}  // namespace Game
