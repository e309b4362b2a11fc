#include "game/world/city/City.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "game/world/city/CityParts.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Errors.h"
#include "platform/navigation/Navigation.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/util/Gzip.h"

// The class City has three more source files: CityBuild.cpp puts everything into the scene, CityPushOver.cpp
// has the things that vehicles can knock over, and CityBake.cpp makes the maps for people and drivers.

namespace Game {
namespace {

constexpr std::string_view Water = "sea";  // name of the material that all water in the models has

/// Reads a map that app/BakeCity.cpp made. Returns null if the file is missing or damaged. Logs an error if
/// it is damaged.
template <class Map>
std::shared_ptr<Map> ReadMap(const char* path) {
    auto file = Resources::Current().LoadBytes(path);
    if (!file) return nullptr;
    std::shared_ptr<Map> map;
    try {
        auto content = Veltrane::Utility::DecompressGzip(*file);
        map = Map::Read(std::as_bytes(std::span(content)));
    } catch (const FormatError&) {  // the file isn't a valid gzip file
    }
    if (!map) EngineLog::Error(Format("The map '{0}' is damaged. The city does without it.", path));
    return map;
}

}  // namespace

/// Loads all models in parallel. One after the other they would take a third of the city's loading time.
void City::LoadModels() {
    std::set<std::string> wanted;
    for (int z = -MostSquares; z < MostSquares; ++z) {
        for (int x = -MostSquares; x < MostSquares; ++x) wanted.insert(SquarePath(x, z));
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
    squareIndices.assign(4 * MostSquares * MostSquares, -1);
    solids = World().Create("Solids", &Owner());
    for (int z = -MostSquares; z < MostSquares; ++z) {
        for (int x = -MostSquares; x < MostSquares; ++x) AddSquare(x, z);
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

float City::WaterAt(const Vector3& place) {
    auto city = Ins->Get();
    auto lake = city ? city->lakes.LevelAt(place) : std::nullopt;
    return lake.value_or(CityMap::Current().water);
}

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

/// When the picture's quality has changed, sets the distances at which simplified meshes replace the full
/// ones. At medium and high quality, a square changes to its single mesh only at a distance at which its
/// things already show their own simplified meshes, so that nobody sees the change. At low quality, which is
/// for machines without a graphics card, it changes earlier, to save time.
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

/// Remembers a view that shows water, for MoveWater(). Ignores null and views without water.
void City::AddWater(MeshView* view, float ripples) {
    auto water = view ? view->OwnMaterial(Water) : nullptr;
    if (!water) return;
    water->ripples = ripples;
    waters.push_back(view);
}

/// Moves the ripples at constant speeds. Random speeds would take numbers from Random::Current(), and so
/// change what happens in the game.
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
    constexpr float Step = 2;  // metres that the camera moves before the squares are updated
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

void RegisterCity(TypeRegistry& types) { AddComponent<City>(types, "Game.City"); }

}  // namespace Game
