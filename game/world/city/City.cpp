#include "game/world/city/City.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <set>

#include "game/base/PlaySound.h"
#include "game/base/Smoothing.h"
#include "game/world/props/KinematicRigidbodyController.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Errors.h"
#include "platform/core/Text.h"
#include "platform/navigation/Navigation.h"
#include "platform/physics/Body.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "platform/render/PictureView.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/util/Gzip.h"

namespace Game {
namespace {

constexpr int Most = 9;                           // squares from the middle to each side
constexpr float SquareSize = 64, FarReach = 250;  // metres
constexpr std::string_view Water = "sea";         // the material
constexpr float Calm = 0.3f, Foaming = 0.8f;      // how much it ripples
constexpr std::string_view GroundMeshes[] = {"ground", "marks", "open_sea", "surf"};

constexpr float CarMass = 1500;  // kg

/// Of what a car throws about.
float MassOf(const Vector3& size) {
    constexpr float Density = 50, Lightest = 8, Heaviest = 60;  // kg/m³ with the air in it, kg
    return std::clamp(size.x * size.y * size.z * Density, Lightest, Heaviest);
}

int PlaceOf(int x, int z) { return (x + Most) + (z + Most) * 2 * Most; }
int SquareAt(float metres) { return static_cast<int>(std::floor(metres / SquareSize)); }

std::string SquarePath(int x, int z) { return Format("city/chunks/{0}_{1}", x, z); }
std::string PathOf(const CityThing& thing) { return "models/" + thing.model; }

Color ReadColor(const std::string& text) {
    auto number = std::stoul(text.substr(1), nullptr, 16);
    auto part = [&](int shift) { return static_cast<float>(number >> shift & 255) / 255; };
    return {part(16), part(8), part(0), 1};
}

/// A mesh of a model, where a thing of that model has it.
struct PlacedPart {
    const Model::Part& part;
    Vector3 at;
    Quaternion rotation;
    Vector3 scale;

    MeshView* ShowAs(SceneObject& object) const {
        object.SetPosition(at);
        object.SetRotation(rotation);
        object.SetLocalScale(scale);
        auto view = object.Add<MeshView>();
        view->mesh = part.mesh;
        return view;
    }
};

template <class Visitor>
void ForEachMesh(const CityThing& thing, const Model& model, Visitor visit) {
    auto rotation = thing.Rotation();
    auto scale = thing.Scale();
    for (auto& part : model.parts) {
        if (!part.mesh) continue;
        auto rest = model.AtRest(part.name);
        auto at = thing.at + rotation * (rest.position * scale);
        visit(PlacedPart{part, at, rotation * rest.rotation, scale});
    }
}

/// One wades in it, it carries nobody.
bool IsWater(const Model::Part& part) { return part.name == "water"; }

/// Taller things can still be seen where only their square's skyline is left.
bool IsSmall(const Model& model) {
    constexpr float Small = 8;
    return std::ranges::all_of(model.parts,
                               [](auto& part) { return !part.mesh || part.mesh->Around().radius < Small; });
}

/// Lies just above the ground.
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

/// A map that app/BakeCity.cpp made. Null if there is none, or with a logged error if the file is damaged.
template <class Map>
std::shared_ptr<Map> ReadMap(const char* path) {
    auto file = Resources::Current().LoadBytes(path);
    if (!file) return nullptr;
    std::shared_ptr<Map> map;
    try {
        auto content = Veltrane::Utility::DecompressGzip(*file);
        map = Map::Read(std::as_bytes(std::span(content)));
    } catch (const FormatError&) {  // no gzip file
    }
    if (!map) EngineLog::Error(Format("The map '{0}' is damaged. The city does without it.", path));
    return map;
}

}  // namespace

/// All at once: one after the other they would take a third of the time until the city stands.
void City::LoadModels() {
    std::set<std::string> wanted;
    for (int z = -Most; z < Most; ++z) {
        for (int x = -Most; x < Most; ++x) wanted.insert(SquarePath(x, z));
    }
    if (auto things = CityThings::Current()) {
        for (auto& thing : things->things) wanted.insert(PathOf(thing));
    }
    std::vector<std::string> paths(wanted.begin(), wanted.end());
    auto loaded = Resources::Current().LoadModels(paths);
    for (size_t i = 0; i < paths.size(); ++i) models[paths[i]] = loaded[i];
}

void City::OnCreate() {
    Ins = this;
    LoadModels();
    numbers.assign(4 * Most * Most, -1);
    solids = World().Create("Solids", &Owner());
    for (int z = -Most; z < Most; ++z) {
        for (int x = -Most; x < Most; ++x) AddSquare(x, z);
    }
    if (auto things = CityThings::Current()) {
        for (auto& thing : things->things) {
            auto& kind = things->KindOf(thing);
            if (kind.loose) {
                AddLoose(thing, kind);
            } else {
                auto first = detailed.size();
                AddThing(thing, kind);
                AddSolids(thing, kind, {first, detailed.size()});
            }
        }
    }
    AddSea();
    AddClouds();
    AddBorder();
    ShutGaps();
    if (auto map = ReadMap<WalkMap>("city/walk_map")) Navigation::Current().map = map;
    driveGround = ReadMap<DriveGround>("city/drive_ground");
    DriveGround::Current = driveGround;
}

void City::AddSquare(int x, int z) {
    auto model = models.at(SquarePath(x, z));
    if (!model) return;
    numbers[PlaceOf(x, z)] = static_cast<int>(squares.size());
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

float City::WaterAt(const Vector3& place) {
    auto city = Ins->Get();
    auto lake = city ? city->lakes.LevelAt(place) : std::nullopt;
    return lake.value_or(CityMap::Current().water);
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
    if (x < -Most || x >= Most || z < -Most || z >= Most) return;  // there is no ground
    auto number = numbers[PlaceOf(x, z)];
    auto model = models.at(PathOf(thing));
    if (number < 0 || !model) return;
    auto& square = squares[number];
    if (!parent) parent = kind.alone ? square.ground : square.things;
    static const auto Nothing = std::make_shared<const Mesh>();
    SceneObject* marks = square.marks;
    if (kind.loose && !kind.lamps.empty()) {
        marks = World().Create("Light", marks);  // goes out when it is run over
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
        auto view = placed.ShowAs(*object);
        objects[static_cast<size_t>(&part - model->parts.data())] = object;
        auto carrier = part.above == Model::None ? nullptr : objects[part.above];
        if (carrier) object->SetParent(carrier);
        view->farMesh = part.farMesh ? part.farMesh : Nothing;
        if (isSmall) view->goneFrom = FarReach;  // one after the other, not with the whole square
        // Nobody sits on nothing: what stands alone and has no simpler mesh stays for longer.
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
            if (kind.rooted > 0) rooted[object] = kind.rooted * 1000;
        });
        return;
    }
    SceneObject* whole = nullptr;  // what can be pushed over falls in one piece
    for (auto& box : kind.boxes) {
        auto place = thing.at + thing.Rotation() * (box[0] * thing.Scale());
        auto size = box[1] * thing.Scale();
        auto solid = Solid(thing.model.c_str(), place, thing.Rotation(), size);
        if (std::max(size.x, size.z) < WidestPost) solid->Find<Collider>()->grip = 0;  // a car glances off
        auto isPot = &box != &kind.boxes[0] && place.y + size.y / 2 < thing.at.y + HighestPot &&
                     std::max(size.x, size.z) < WidestPot;
        if (isPot)
            solid->SetLayer(Layers::ByName("Fallen"));  // beside a house's door: no machine sticks to it
        if (whole) solid->SetParent(whole);
        solid->SetActive(true);
        looks[solid] = seen;
        if (kind.rooted <= 0 || whole) continue;
        whole = solid;
        rooted[whole] = kind.rooted * 1000;
    }
}

std::vector<MeshView*> City::LooksOf(const SceneObject& solid) const {
    std::vector<MeshView*> found;
    auto known = looks.find(&solid);
    if (known == looks.end()) return found;
    for (auto i = known->second.first; i < known->second.end; ++i) {
        if (auto& view = detailed[i].view) found.push_back(view.Get());
    }
    return found;
}

/// Low enough to drive over, and wider.
static Routine Flatten(WeakRef<SceneObject> heap) {
    constexpr float Left = 0.2f, Wider = 1.2f, Length = 0.5f;  // of its height and width; seconds
    auto full = heap->LocalScale();
    for (float gone = 0; heap && gone < 1;) {
        gone = std::min(1.0f, gone + heap->World().Time().Delta() / Length);
        auto width = Mix(1, Wider, gone);
        heap->SetLocalScale(full * Vector3{width, Mix(1, Left, gone), width});
        co_yield NextFrame();
    }
}

/// What flies takes its looks along; a heap sinks.
bool City::PushOver(SceneObject& solid, float mass) {
    constexpr float Heavy = 300;  // kg: what holds a car
    auto& whole = rooted.contains(solid.Parent()) ? *solid.Parent() : solid;
    auto found = rooted.find(&whole);
    if (found == rooted.end() || mass <= found->second) return false;
    auto holds = found->second;
    rooted.erase(found);
    for (auto view : LooksOf(whole)) view->Owner().SetParent(&whole);
    if (whole.Find<Collider>()->form == Form::Mesh) {
        StartRoutine(Flatten(&whole));
        return true;
    }
    float weight = 0;
    for (auto part : whole.FindAllBelow<Collider>(true)) {
        part->Owner().SetLayer(Layers::ByName("Loose"));
        part->grip = 1;  // trunks have none, so that cars glance off: they would slide for ever
        weight += MassOf(part->size);
    }
    whole.Add<Body>()->SetMass(holds > CarMass ? Heavy : weight);
    PlaySound("default_hit", &whole);
    return true;
}

/// Stands as a rock until something heavy comes: then it flies, with all that is seen of it.
void City::AddLoose(const CityThing& thing, const CityKind& kind) {
    if (kind.boxes.empty()) return;
    auto& box = kind.boxes[0];
    auto size = box[1] * thing.Scale();
    auto solid = Solid(thing.model.c_str(), thing.at + thing.Rotation() * (box[0] * thing.Scale()),
                       thing.Rotation(), size);
    solid->SetLayer(Layers::ByName("Loose"));
    auto body = solid->Add<Body>();
    body->SetMass(MassOf(size));
    body->SetKinematic(true);
    solid->Add<KinematicRigidbodyController>()->soundsKeysOnActivateRigidbody = {"default_hit"};
    auto first = detailed.size();
    AddThing(thing, kind, solid);
    looks[solid] = {first, detailed.size()};
    solid->SetActive(true);
}

/// Not yet active.
SceneObject* City::Solid(const char* name, const Vector3& place, const Quaternion& rotation,
                         const Vector3& size) {
    auto object = World().CreateInactive(name, solids);
    object->SetLocalPosition(place);
    object->SetLocalRotation(rotation);
    object->Add<Collider>()->size = size;
    return object;
}

/// The sheet of water can't be stood on; the ground below it can.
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

/// A few all around and always there, higher than what throws shadows: theirs would lie on the sea like
/// stains.
void City::AddClouds() {
    constexpr int Clouds = 18;
    constexpr float Golden = 137.5f;  // degrees: spreads them evenly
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
            auto look = placed.ShowAs(*World().Create("Cloud", &Owner()))->OwnMaterial("cloud");
            if (!look) return;
            look->glow = 0;                   // dark at night
            look->color = Color{2, 2, 2, 1};  // and so bright that haze leaves it white by day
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

/// Cameras see nothing there but walls, and nobody could be seen.
static Vector3 SizeOf(const CityPlace& gap) {
    constexpr float Height = 6;
    return {gap.size.x, Height, gap.size.y};
}

void City::ShutGaps() {
    for (auto gap : CityMap::Current().Places("gap")) {
        auto wall = Solid("Gap", gap->at, Quaternion::FromEuler({0, gap->turn, 0}), SizeOf(*gap));
        wall->SetLayer(Layers::ByName("Border"));
        wall->SetActive(true);
    }
}

// What is seen

float City::Square::DistanceTo(const Vector3& place) const {
    auto beside = [](float at, int number) {
        auto from = static_cast<float>(number) * SquareSize;
        return std::max({from - at, at - from - SquareSize, 0.0f});
    };
    return std::hypot(beside(place.x, x), beside(place.z, z));
}

void City::Square::Show(Detail detail, bool keepsTowers) {
    if (shown == detail) return;
    shown = detail;
    skyline->SetActive(detail == Detail::Skyline);
    ground->SetActive(detail != Detail::Skyline);
    houses->SetActive(detail == Detail::Far);
    auto areBlocks = detail == Detail::Skyline && !keepsTowers;
    towers->SetActive(detail != Detail::Near && !areBlocks);
    blocks->SetActive(areBlocks);
    things->SetActive(detail == Detail::Near);
}

/// Squares become one mesh where all their things have long shown their simpler ones, so that nobody sees it.
/// Without a graphics card speed counts more.
void City::FollowQuality() {
    auto shown = Scenery::Current().quality;
    if (quality == shown) return;
    quality = shown;
    seenFrom = {};
    for (auto& square : squares) square.shown = {};
    struct Reach {
        float full, near, marks;
    };
    constexpr Reach Reaches[] = {{32, 27, 60}, {36, 54, 130}, {46, 66, 130}};
    auto& reach = Reaches[static_cast<int>(shown)];
    nearReach = reach.near;
    marksReach = reach.marks;
    for (auto& [view, lasting] : detailed) {
        if (view) view->farFrom = reach.full * lasting;
    }
}

/// Nothing for a view that shows none.
void City::AddWater(MeshView* view, float ripples) {
    auto water = view ? view->OwnMaterial(Water) : nullptr;
    if (!water) return;
    water->ripples = ripples;
    waters.push_back(view);
}

/// Its ripples drift evenly: chance would be spent on them, on which the game's course depends.
void City::MoveWater() const {
    auto drifted = [now = World().Time().Time()](double speed) {
        return static_cast<float>(std::fmod(now * speed, 1));
    };
    std::array drift{Vector2{drifted(0.05), drifted(0.04)}, Vector2{drifted(-0.02), drifted(-0.05)}};
    for (auto& view : waters) {
        auto water = view ? view->OwnMaterial(Water) : nullptr;
        if (water) water->drift = drift;
    }
}

void City::OnLateFrame() {
    constexpr float Step = 2;  // metres that the camera may move before it matters
    FollowQuality();
    MoveWater();
    auto camera = Scenery::Current().CurrentCamera();
    if (!camera) return;
    auto eye = camera->Owner().Position();
    if (seenFrom && (eye - *seenFrom).Length() < Step) return;
    seenFrom = eye;
    for (auto& square : squares) {
        auto distance = square.DistanceTo(eye);
        square.Show(distance < nearReach  ? Detail::Near
                    : distance < FarReach ? Detail::Far
                                          : Detail::Skyline,
                    quality != PictureQuality::Low);
        square.marks->SetActive(distance < marksReach);
    }
}

// What can be walked on

/// Nobody walks below the water of a pool, though its bed rises to the rim.
static void KeepOut(WalkGround& ground, const PlacedPart& water) {
    constexpr float Deep = 2;  // metres
    auto& corners = water.part.mesh->vertices;
    auto reach = [&](float Vector3::* axis) {
        auto places = corners | std::views::transform([&](auto& corner) { return corner.position.*axis; });
        return std::ranges::minmax(places);
    };
    auto x = reach(&Vector3::x), y = reach(&Vector3::y), z = reach(&Vector3::z);
    Vector3 middle{(x.min + x.max) / 2, y.max - Deep / 2, (z.min + z.max) / 2};
    Vector3 size{x.max - x.min, Deep, z.max - z.min};
    ground.AddBlock(Matrix4::FromPose(water.at + water.rotation * (middle * water.scale), water.rotation,
                                      size * water.scale));
}

/// For who needs that much room to both sides. Whose vehicle weighs more than what stands there holds has
/// free way.
static std::shared_ptr<WalkMap> BakeMap(float halfWidth, float mass) {
    WalkGround ground;
    ground.halfWidth = halfWidth;
    constexpr float Rounding = 0.05f;  // of the map's heights: flights of stairs seem steeper than they are
    ground.highestStep = Walker().stepHeight + Rounding;  // the arrow leads the player over it
    Lakes lakes;
    auto& resources = Resources::Current();
    for (int z = -Most; z < Most; ++z) {
        for (int x = -Most; x < Most; ++x) {
            auto model = resources.LoadModel(SquarePath(x, z));
            auto part = model ? model->Find("ground") : nullptr;
            if (part && part->mesh)
                ground.AddMesh(*lakes.Dig(part->mesh, part->position),
                               Matrix4::FromPose(part->position, {}, {1, 1, 1}));
        }
    }
    // Nobody walks below the sea. The beds of lakes lie lower than anybody climbs.
    constexpr float Half = Most * SquareSize, Deepest = 10, Wet = 0.1f;
    auto sea = CityMap::Current().water - Wet;
    ground.AddBlock(Matrix4::FromPose({0, sea - Deepest / 2, 0}, {}, {2 * Half, Deepest, 2 * Half}));
    auto things = CityThings::Current();
    if (!things) return nullptr;
    for (auto& thing : things->things) {
        auto& kind = things->KindOf(thing);
        if (mass > 0 && (kind.loose || (kind.rooted > 0 && kind.rooted * 1000 < mass))) continue;
        for (auto& box : kind.boxes) {
            auto place = thing.at + thing.Rotation() * (box[0] * thing.Scale());
            ground.AddBlock(Matrix4::FromPose(place, thing.Rotation(), box[1] * thing.Scale()));
        }
        auto model = kind.mesh ? resources.LoadModel(PathOf(thing)) : nullptr;
        if (!model) continue;
        ForEachMesh(thing, *model, [&](const PlacedPart& placed) {
            if (IsWater(placed.part)) return KeepOut(ground, placed);
            ground.AddMesh(*placed.part.mesh, Matrix4::FromPose(placed.at, placed.rotation, placed.scale));
        });
    }
    for (auto gap : CityMap::Current().Places("gap"))
        ground.AddBlock(Matrix4::FromPose(gap->at, Quaternion::FromEuler({0, gap->turn, 0}), SizeOf(*gap)));
    auto map = WalkMap::Bake(ground);
    if (auto start = CityMap::Current().Place("start")) map->KeepReachable(start->at);
    return map;
}

std::shared_ptr<WalkMap> City::BakeWalkMap() { return BakeMap(WalkGround().halfWidth, 0); }

std::shared_ptr<DriveGround> City::BakeDriveGround() {
    constexpr float HalfWidth = 1.5f;  // metres: so that one gets through without stopping
    auto start = CityMap::Current().Place("start");
    auto free = BakeMap(HalfWidth, 0), pushing = BakeMap(HalfWidth, CarMass), onFoot = BakeWalkMap();
    if (!free || !start) return nullptr;
    auto ground = std::make_shared<DriveGround>();
    ground->Mark(*free, start->at, DriveGround::Kind::Open);
    ground->Mark(*pushing, start->at, DriveGround::Kind::Tight);
    ground->Mark(*onFoot, start->at, DriveGround::Kind::Tight);
    return ground;
}

void RegisterCity(TypeRegistry& types) { AddComponent<City>(types, "Game.City"); }

}  // namespace Game
