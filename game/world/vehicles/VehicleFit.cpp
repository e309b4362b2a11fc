#include "game/world/vehicles/VehicleFit.h"

#include <algorithm>
#include <limits>

#include "game/world/vehicles/VehicleSync.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Wheel.h"

namespace Game {

namespace {

constexpr const char* Corners[]{"fl", "fr", "rl", "rr"};
constexpr float Weight = 1500 * 9.81f;  // newtons; weight of a car of 1500 kg

std::string Name(const char* kind, const char* corner) { return std::string(kind) + "_" + corner; }

/// A box of this size with its upright edges cut off, so that a car slips past a lamp or a tree that it only
/// touches with a corner.
std::shared_ptr<const Mesh> Bevelled(const Vector3& size) {
    auto mesh = std::make_shared<Mesh>();
    auto half = size * 0.5f;
    auto aside = std::clamp(0.5f, half.x * 0.55f, half.x * 0.7f), along = std::max(0.75f, aside * 1.5f);
    for (auto x : {-1.0f, 1.0f}) {
        for (auto y : {-1.0f, 1.0f}) {
            for (auto z : {-1.0f, 1.0f}) {
                mesh->vertices.push_back({{x * (half.x - aside), y * half.y, z * half.z}, {}});
                mesh->vertices.push_back({{x * half.x, y * half.y, z * (half.z - along)}, {}});
            }
        }
    }
    return mesh;
}

}  // namespace

void VehicleFit::OnCreate() {
    model = Find<ModelView>();
    if (!model || !model->model) return;
    auto body = Measure(-std::numeric_limits<float>::infinity());
    PlaceWheels();
    DropSeats();
    PlaceSeats(body);
    ShapeColliders(body);
    ShapeEnterZone(body);
    DressWreck();
    Place("front", {0, 0.7f, body.upper.z});
    PlaceSmoke(body);
    Place("top", {0, body.upper.y + 0.6f, 0});
}

/// Raises the smoke of a high vehicle. The camera looks from behind, and a lorry's load would hide smoke at
/// the engine.
void VehicleFit::PlaceSmoke(const Shape& body) {
    constexpr float Low = 1.8f;  // metres; smoke of a vehicle lower than this is visible without being raised
    if (body.upper.y < Low) return;
    for (auto name : {"front/smoke", "front/dark smoke", "front/fire"}) {
        auto object = Owner().FindChild(name);
        if (!object) continue;
        auto place = object->LocalPosition();
        place.y = body.upper.y - object->Parent()->LocalPosition().y;
        object->SetLocalPosition(place);
    }
}

/// Gives the wreck the model of the vehicle, in black.
void VehicleFit::DressWreck() {
    constexpr Color Soot{0.07f, 0.065f, 0.06f};
    auto wreck = Owner().FindChild("parts/wreck");
    auto view = wreck ? wreck->Find<ModelView>() : nullptr;
    if (!view) return;
    view->model = model->model;
    for (auto& material : view->model->materials) view->colors[material->name] = Soot;
}

/// Measures the model without its wheels, which reach down to the road.
VehicleFit::Shape VehicleFit::Measure(float above) const {
    constexpr auto Far = std::numeric_limits<float>::max();
    Shape shape{{Far, Far, Far}, {-Far, -Far, -Far}};
    for (auto& part : model->model->parts) {
        if (!part.mesh || part.name.starts_with("wheel")) continue;
        auto rest = model->model->AtRest(part.name);
        for (auto& vertex : part.mesh->vertices) {
            auto at = rest.position + rest.rotation * vertex.position;
            if (at.y < above) continue;
            shape.lower = {std::min(shape.lower.x, at.x), std::min(shape.lower.y, at.y),
                           std::min(shape.lower.z, at.z)};
            shape.upper = {std::max(shape.upper.x, at.x), std::max(shape.upper.y, at.y),
                           std::max(shape.upper.z, at.z)};
        }
    }
    return shape;
}

void VehicleFit::Place(const char* name, const Vector3& at) {
    if (auto object = Owner().FindChild(name)) object->SetLocalPosition(at);
}

/// Puts each Wheel so high that it is where the model's wheel is while the vehicle stands on the ground. Its
/// spring then carries a quarter of the weight.
void VehicleFit::PlaceWheels() {
    for (auto corner : Corners) {
        auto hub = Owner().FindChild(Name("hub", corner));
        auto part = model->model->Find(Name("wheel", corner));
        auto wheel = hub ? hub->Find<Wheel>() : nullptr;
        if (!wheel || !part) continue;
        float radius = 0;
        for (auto& vertex : part->mesh ? part->mesh->vertices : std::vector<MeshVertex>())
            radius = std::max(radius, vertex.position.y);
        if (radius > 0) wheel->radius = radius;
        auto rest = model->model->AtRest(part->name).position;
        hub->SetLocalPosition(rest + Vector3{0, wheel->travel - Weight / 4 / wheel->spring, 0});
    }
}

void VehicleFit::PlaceSeats(const Shape& body) {
    // In metres. People get out at `Beside` from the vehicle's side, and `BehindDoor` behind the seat if it
    // has a door. Whoever drags them out stands `ToPull` behind the seat.
    constexpr float Beside = 0.45f, BehindDoor = 0.58f, ToPull = 0.8f;
    for (auto corner : Corners) {
        auto seat = model->model->Find(Name("seat", corner));
        if (!seat) continue;
        auto at = model->model->AtRest(seat->name).position;
        auto side = corner[1] == 'l' ? -1.0f : 1.0f;
        auto edge = std::max(-body.lower.x, body.upper.x);
        auto back = model->model->Find(Name("door", corner)) ? BehindDoor : 0;
        Place(Name("enter", corner).c_str(), {side * (edge + Beside), 0, at.z - back});
        Place(Name("pull", corner).c_str(), {side * edge, 0, at.z - ToPull});
    }
}

void VehicleFit::DropSeats() {
    auto view = Find<ModelView>();
    auto seats = Find<VehicleSync>();
    if (!seats || !view || !view->model) return;
    std::erase_if(seats->_seats, [&](const Seat& seat) {
        return seat.SeatPoint && !view->model->Find(seat.SeatPoint->Name());
    });
}

void VehicleFit::ShapeColliders(const Shape& body) {
    constexpr float Clearance = 0.32f;  // metres below the body, so that kerbs fit under it
    auto height = body.upper.y - Clearance;
    auto colliders = Owner().FindAll<Collider>();
    auto shape = [&](size_t i, const Shape& to) {
        if (i >= colliders.size()) return;
        colliders[i]->form = Form::Mesh;
        colliders[i]->mesh = Bevelled(to.Size());
        colliders[i]->center = to.Center();
        colliders[i]->size = to.Size();
        colliders[i]->Reshape();
    };
    auto shoulder = Clearance + 0.52f * height;
    auto cabin = Measure(shoulder + 0.05f * height);
    // Metres by which the chassis is smaller on each side than the body, so that mirrors and bumpers don't
    // collide.
    constexpr float Inner = 0.05f;
    Shape chassis{{body.lower.x + Inner, Clearance, body.lower.z + Inner},
                  {body.upper.x - Inner, shoulder, body.upper.z - Inner}};
    // The cabin is narrower than the chassis, or both would touch a wall in turns, and each touch does
    // damage.
    cabin.lower = {std::max(cabin.lower.x, chassis.lower.x + Inner), shoulder,
                   std::max(cabin.lower.z, chassis.lower.z + Inner)};
    cabin.upper = {std::min(cabin.upper.x, chassis.upper.x - Inner), cabin.upper.y,
                   std::min(cabin.upper.z, chassis.upper.z - Inner)};
    shape(0, chassis);
    shape(1, cabin);
}

/// Sizes the zone from which the player can get in. It reaches one step beyond the light that marks a
/// mission's car.
void VehicleFit::ShapeEnterZone(const Shape& body) {
    // In metres: how far the zone reaches beside the vehicle and beyond its ends, and how high it is.
    constexpr float Aside = 3, Along = 1.7f, Height = 1.4f;
    auto object = Owner().FindChild("enter zone");
    auto zone = object ? object->Find<Collider>() : nullptr;
    if (!zone) return;
    zone->size = {body.Size().x + 2 * Aside, Height, body.Size().z + 2 * Along};
    zone->Reshape();
}

void RegisterVehicleFit(TypeRegistry& types) { AddComponent<VehicleFit>(types, "Game.VehicleFit"); }

}  // namespace Game
