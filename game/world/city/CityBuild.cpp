#include <algorithm>
#include <cmath>

#include "game/world/city/City.h"
#include "game/world/city/CityParts.h"
#include "game/world/props/KinematicRigidbodyController.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/render/MeshView.h"
#include "platform/render/PictureView.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

constexpr float Calm = 0.3f, Foaming = 0.8f;  // values of Material::ripples, the strength of waves
constexpr std::string_view GroundMeshes[] = {"ground", "marks", "open_sea", "surf"};

int PlaceOf(int x, int z) { return (x + MostSquares) + (z + MostSquares) * 2 * MostSquares; }
int SquareAt(float metres) { return static_cast<int>(std::floor(metres / SquareSize)); }

Color ReadColor(const std::string& text) {
    auto number = std::stoul(text.substr(1), nullptr, 16);
    auto part = [&](int shift) { return static_cast<float>(number >> shift & 255) / 255; };
    return {part(16), part(8), part(0), 1};
}

MeshView* ShowPart(const PlacedPart& placed, SceneObject& object) {
    object.SetPosition(placed.at);
    object.SetRotation(placed.rotation);
    object.SetLocalScale(placed.scale);
    auto view = object.Add<MeshView>();
    view->mesh = placed.part.mesh;
    return view;
}

/// Whether a thing is too small to be seen beyond FarReach. Larger ones are part of their square's skyline.
bool IsSmall(const Model& model) {
    constexpr float Small = 8;
    return std::ranges::all_of(model.parts,
                               [](auto& part) { return !part.mesh || part.mesh->Around().radius < Small; });
}

/// Adds a picture that lies flat just above the ground beside a thing, such as the light of a street lamp.
PictureView* AddSpot(const char* picture, const CityThing& thing, const Vector3& aside, float width,
                     SceneObject* parent) {
    auto object = World::Current().Create("Spot", parent);
    auto rise = thing.slope.x * aside.x + thing.slope.y * aside.z;
    object->SetPosition(thing.at + aside + Vector3{0, rise + 0.05f, 0});
    auto steep = std::atan(thing.slope.Length()) / DegreesToRadians;
    auto lean = steep > 0 ? Quaternion::AngleAxis(steep, {-thing.slope.y, 0, thing.slope.x}) : Quaternion();
    object->SetRotation(lean * Quaternion::AngleAxis(90, {1, 0, 0}));
    auto view = object->Add<PictureView>();
    view->picture = Resources::Current().LoadPicture(picture);
    view->size = {width, width};
    return view;
}

void AddSpots(const CityThing& thing, const CityKind& kind, SceneObject* parent) {
    for (auto& lamp : kind.lamps) {
        auto light = AddSpot("sprites/glow", thing, thing.Rotation() * lamp, 9, parent);
        light->color = {1, 0.62f, 0.28f, 0.5f};
        light->isLamplight = true;
    }
}

SceneObject* MakePart(const std::string& part, const CityKind& kind, SceneObject* parent) {
    auto path = kind.living.Find(part);
    auto original = path ? Resources::Current().LoadTemplate(*path) : nullptr;
    return original ? World::Current().Copy(*original, parent) : World::Current().Create(part, parent);
}

}  // namespace

void City::AddSquare(int x, int z) {
    auto model = models.at(SquarePath(x, z));
    if (!model) return;
    squareIndices[PlaceOf(x, z)] = static_cast<int>(squares.size());
    auto object = World().Create(Format("Square {0} {1}", x, z), &Owner());
    Square square{x, z, {}, {}, {}, {}, {}, {}, {}, {}};
    square.skyline = AddMesh("skyline", *model, object);
    square.ground = World().CreateInactive("Nearby", object);
    auto nearby = AddMesh("ground", *model, square.ground);
    nearby->SetActive(true);
    AddWater(nearby->Find<MeshView>(), Calm);
    square.marks = AddMesh("marks", *model, square.ground);
    square.houses = AddMesh("far", *model, object);
    square.towers = AddMesh("towers", *model, object);
    square.blocks = AddMesh("blocks", *model, object);
    square.things = World().CreateInactive("things", object);
    squares.push_back(square);

    if (auto ground = model->Find("ground"); ground && ground->mesh && !ground->mesh->indices.empty()) {
        auto solid = World().CreateInactive("Ground", solids);
        solid->SetPosition(ground->position);
        auto collider = solid->Add<Collider>();
        collider->form = Form::Mesh;
        collider->mesh = lakes.Dig(ground->mesh, ground->position);
        solid->SetActive(true);
    }
}

SceneObject* City::AddMesh(const char* name, const Model& model, SceneObject* parent) {
    auto object = World().CreateInactive(name, parent);
    auto part = model.Find(name);
    if (!part || !part->mesh || part->mesh->indices.empty()) return object;
    object->SetPosition(part->position);
    auto view = object->Add<MeshView>();
    view->mesh = part->mesh;
    auto isGround = std::ranges::find(GroundMeshes, std::string_view(name)) != std::end(GroundMeshes);
    view->role = isGround ? MeshView::Role::Ground : MeshView::Role::Still;
    return object;
}

void City::AddThing(const CityThing& thing, const CityKind& kind, SceneObject* parent) {
    auto x = SquareAt(thing.at.x), z = SquareAt(thing.at.z);
    if (x < -MostSquares || x >= MostSquares || z < -MostSquares || z >= MostSquares)
        return;  // outside the city
    auto number = squareIndices[PlaceOf(x, z)];
    auto model = models.at(PathOf(thing));
    if (number < 0 || !model) return;
    auto& square = squares[number];
    if (!parent) parent = kind.alone ? square.ground : square.things;
    static const auto Nothing = std::make_shared<const Mesh>();
    SceneObject* marks = square.marks;
    if (kind.loose && !kind.lamps.empty()) {
        // The light is a separate object, so that it goes out when a vehicle knocks over the lamp.
        marks = World().Create("Light", marks);
        parent->Find<KinematicRigidbodyController>()->OnActiveRigidBodyEvent.calls = {
            {marks, {}, std::string(AuthoredCalls::SetActive), {false}}};
    }
    AddSpots(thing, kind, marks);
    auto isSmall = IsSmall(*model);
    std::vector<SceneObject*> objects(model->parts.size());
    ForEachMesh(thing, *model, [&](const PlacedPart& placed) {
        auto& part = placed.part;
        auto object = MakePart(part.name, kind, parent);
        object->SetName(thing.name.empty() ? thing.model : thing.name);
        auto view = ShowPart(placed, *object);
        objects[static_cast<size_t>(&part - model->parts.data())] = object;
        auto carrier = part.above == Model::None ? nullptr : objects[part.above];
        if (carrier) object->SetParent(carrier);
        view->farMesh = part.farMesh ? part.farMesh : Nothing;
        // A part without a far version, such as a porch's posts, vanishes at the distance at which the house
        // changes to its far version.
        if (carrier && view->farMesh->indices.empty())
            view->wholeBounds = carrier->Find<MeshView>()->Around();
        // A small thing is hidden by its own distance from the camera, not together with its square.
        if (isSmall) view->goneFrom = FarReach;
        // Things without a simplified mesh vanish when the camera is far away. Benches and similar things
        // vanish only at 2.5 times that distance, because people may be sitting on them.
        auto lasting = kind.alone && !part.farMesh ? 2.5f : 1.0f;
        detailed.push_back({view, lasting});
        if (thing.colors.size()) view->materials = ColorsOf(thing, *model);
        if (!kind.airy) view->role = MeshView::Role::Still;
        view->hiddenWithin = kind.room * thing.size;
    });
}

const std::vector<std::shared_ptr<Material>>& City::ColorsOf(const CityThing& thing, const Model& model) {
    auto key = thing.model;
    for (auto [name, color] : thing.colors) key += name + color;
    auto& own = colors[key];
    if (!own.empty()) return own;
    for (auto& given : model.materials) {
        auto color = thing.colors.Find(given->name);
        own.push_back(color ? std::make_shared<Material>(*given) : nullptr);
        if (color) own.back()->color = ReadColor(*color);
    }
    return own;
}

void City::AddSolids(const CityThing& thing, const CityKind& kind, const Looks& seen) {
    constexpr float WidestPost = 0.8f, HighestPot = 0.8f, WidestPot = 1.6f;
    if (kind.mesh) {
        auto model = models.at(PathOf(thing));
        if (!model) return;
        ForEachMesh(thing, *model, [&](const PlacedPart& placed) {
            if (IsWater(placed.part))
                return lakes.Add(*placed.part.mesh, placed.at, placed.rotation, placed.scale);
            auto object = Solid(thing.model.c_str(), placed.at, placed.rotation, {1, 1, 1});
            object->SetLocalScale(placed.scale);
            auto collider = object->Find<Collider>();
            collider->form = Form::Mesh;
            collider->mesh = placed.part.mesh;
            object->SetActive(true);
            looks[object] = seen;
            if (kind.rooted > 0) heldMass[object] = kind.rooted * 1000;
        });
        return;
    }
    SceneObject* whole = nullptr;  // first box of a thing that can be knocked over: parent of the others
    for (auto& box : kind.boxes) {
        auto place = thing.at + thing.Rotation() * (box[0] * thing.Scale());
        auto size = box[1] * thing.Scale();
        auto solid = Solid(thing.model.c_str(), place, thing.Rotation() * TurnOf(box), size);
        // Posts have no grip, so that cars glance off them.
        if (std::max(size.x, size.z) < WidestPost) solid->Find<Collider>()->grip = 0;
        auto isPot = &box != &kind.boxes[0] && place.y + size.y / 2 < thing.at.y + HighestPot &&
                     std::max(size.x, size.z) < WidestPot;
        // Vehicles pass through things in the layer "Fallen", so they don't get stuck on pots.
        if (isPot) solid->SetLayer(Layers::ByName("Fallen"));
        if (whole) solid->SetParent(whole);
        solid->SetActive(true);
        looks[solid] = seen;
        if (kind.rooted <= 0 || whole) continue;
        whole = solid;
        heldMass[whole] = kind.rooted * 1000;
    }
}

/// Makes an invisible box with a collider. The caller has to activate it.
SceneObject* City::Solid(const char* name, const Vector3& place, const Quaternion& rotation,
                         const Vector3& size) {
    auto object = World().CreateInactive(name, solids);
    object->SetLocalPosition(place);
    object->SetLocalRotation(rotation);
    object->Add<Collider>()->size = size;
    return object;
}

/// Adds the water's surface, which has no collider, and the bed below it, on which people can stand.
void City::AddSea() {
    for (auto name : {"open_sea", "surf", "horizon"}) {
        auto model = Resources::Current().LoadModel(std::string("city/") + name);
        if (!model) continue;
        auto object = AddMesh(name, *model, &Owner());
        AddWater(object->Find<MeshView>(), name == std::string_view("surf") ? Foaming : Calm);
        object->SetActive(true);
    }
    constexpr float Wide = 3000, Thick = 10;
    Solid("Bed", {0, CityMap::Current().bed - Thick / 2, 0}, {}, {Wide, Thick, Wide})->SetActive(true);
}

/// Adds some clouds that stay in place all around the city. They hang too high to throw shadows, which would
/// look like stains on the sea.
void City::AddClouds() {
    constexpr int Clouds = 18;
    constexpr float Golden = 137.5f;  // degrees between two clouds: the golden angle spreads them evenly
    auto model = Resources::Current().LoadModel("models/cloud");
    if (!model) return;
    for (int i = 0; i < Clouds; ++i) {
        auto number = static_cast<float>(i);
        auto away = Quaternion::AngleAxis(number * Golden, {0, 1, 0}) * Vector3{0, 0, 350 + 20 * number};
        CityThing cloud;
        cloud.at = away + Vector3{0, 225 + 35 * static_cast<float>(i % 3), 0};
        cloud.turn = number * Golden;
        cloud.size = 2.5f + 0.5f * static_cast<float>(i % 4);
        ForEachMesh(cloud, *model, [&](const PlacedPart& placed) {
            auto look = ShowPart(placed, *World().Create("Cloud", &Owner()))->OwnMaterial("cloud");
            if (!look) return;
            look->glow = 0;                   // clouds don't shine at night
            look->color = Color{2, 2, 2, 1};  // brighter than white, since haze makes clouds grey by day
        });
    }
}

void City::AddBorder() {
    constexpr float Height = 60, Thick = 1;
    auto& line = CityMap::Current().border;
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        auto way = line[i + 1] - line[i];
        auto middle = (line[i] + line[i + 1]) * 0.5f;
        auto along = Quaternion::LookAlong({way.x, 0, way.y});
        auto wall =
            Solid("Border", {middle.x, Height / 4, middle.y}, along, {Thick, Height, way.Length() + Thick});
        wall->SetLayer(Layers::ByName("Border"));
        wall->SetActive(true);
    }
}

void City::ShutGaps() {
    for (auto gap : CityMap::Current().Places("gap")) {
        auto wall = Solid("Gap", gap->at, Quaternion::FromEuler({0, gap->turn, 0}), SizeOfGap(*gap));
        wall->SetLayer(Layers::ByName("Border"));
        wall->SetActive(true);
    }
}

}  // namespace Game
