#include <algorithm>
#include <ranges>

#include "game/world/city/City.h"
#include "game/world/city/CityParts.h"
#include "platform/navigation/WalkMap.h"
#include "platform/physics/Walker.h"
#include "platform/resources/Resources.h"

namespace Game {

/// Adds a block below a pool's water, so that the map leads people and cars around the pool. Without the
/// block, the map would lead them in, because the pool's bed rises to the rim.
static void KeepOut(WalkGround& ground, const PlacedPart& water) {
    constexpr float Deep = 2;  // metres from the water's surface down to the bottom of the block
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

/// Makes a map of where people or vehicles can go that need `halfWidth` metres to each side. Things that a
/// vehicle of `mass` kilograms can knock over don't block the way. If `mass` is 0, all things do.
static std::shared_ptr<WalkMap> BakeMap(float halfWidth, float mass) {
    WalkGround ground;
    ground.halfWidth = halfWidth;
    constexpr float Rounding = 0.05f;  // metres by which the map's rounding can make a step higher
    ground.highestStep = Walker().stepHeight + Rounding;  // as high as the player can step
    Lakes lakes;
    auto& resources = Resources::Current();
    for (int z = -MostSquares; z < MostSquares; ++z) {
        for (int x = -MostSquares; x < MostSquares; ++x) {
            auto model = resources.LoadModel(SquarePath(x, z));
            auto part = model ? model->Find("ground") : nullptr;
            if (part && part->mesh)
                ground.AddMesh(*lakes.Dig(part->mesh, part->position),
                               Matrix4::FromPose(part->position, {}, {1, 1, 1}));
        }
    }
    // Add a block whose top is `Wet` metres below the sea's surface, so that the map leads nobody into the
    // sea. Lakes need no block: their beds lie deeper than anybody can step.
    constexpr float Half = MostSquares * SquareSize, Deepest = 10, Wet = 0.1f;
    auto sea = CityMap::Current().water - Wet;
    ground.AddBlock(Matrix4::FromPose({0, sea - Deepest / 2, 0}, {}, {2 * Half, Deepest, 2 * Half}));
    auto things = CityThings::Current();
    if (!things) return nullptr;
    auto add = [&](const CityThing& thing) {
        auto model = resources.LoadModel(PathOf(thing));
        if (!model) return;
        ForEachMesh(thing, *model, [&](const PlacedPart& placed) {
            if (IsWater(placed.part)) return KeepOut(ground, placed);
            ground.AddMesh(*placed.part.mesh, Matrix4::FromPose(placed.at, placed.rotation, placed.scale));
        });
    };
    for (auto& thing : things->things) {
        auto& kind = things->KindOf(thing);
        if (mass > 0 && (kind.loose || (kind.rooted > 0 && kind.rooted * 1000 < mass))) continue;
        for (auto& box : kind.boxes) {
            auto place = thing.at + thing.Rotation() * (box[0] * thing.Scale());
            ground.AddBlock(Matrix4::FromPose(place, thing.Rotation() * TurnOf(box), box[1] * thing.Scale()));
        }
        if (kind.mesh) add(thing);
    }
    for (auto place : CityMap::Current().Places("cash_machine")) {
        CityThing machine;
        machine.model = place->kind;
        machine.at = place->at;
        machine.turn = place->turn;
        add(machine);
    }
    for (auto gap : CityMap::Current().Places("gap"))
        ground.AddBlock(
            Matrix4::FromPose(gap->at, Quaternion::FromEuler({0, gap->turn, 0}), SizeOfGap(*gap)));
    auto map = WalkMap::Bake(ground);
    if (auto start = CityMap::Current().Place("start")) map->KeepReachable(start->at);
    return map;
}

std::shared_ptr<WalkMap> City::BakeWalkMap() { return BakeMap(WalkGround().halfWidth, 0); }

std::shared_ptr<DriveGround> City::BakeDriveGround() {
    constexpr float HalfWidth = 1.5f;  // metres that a car needs to each side to pass without slowing down
    auto start = CityMap::Current().Place("start");
    auto free = BakeMap(HalfWidth, 0), pushing = BakeMap(HalfWidth, CarMass), onFoot = BakeWalkMap();
    if (!free || !start) return nullptr;
    auto ground = std::make_shared<DriveGround>();
    ground->Mark(*free, start->at, DriveGround::Kind::Open);
    ground->Mark(*pushing, start->at, DriveGround::Kind::Tight);
    ground->Mark(*onFoot, start->at, DriveGround::Kind::Tight);
    return ground;
}

}  // namespace Game
