#include "game/world/city/TrafficLights.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string_view>
#include <utility>
#include <vector>

#include "game/base/Static.h"
#include "platform/core/Clock.h"
#include "platform/render/MeshView.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

constexpr double Green = 10, Yellow = 2, AllRed = 2;  // seconds; after `AllRed`, the next road gets green
constexpr double Turn = Green + Yellow + AllRed;

using Look = std::vector<std::shared_ptr<Material>>;

/// The materials of all posts that show this light: one lamp glows, the others are dark.
const Look& LookOf(TrafficLight light, const Mesh& post) {
    static Static<std::array<Look, 3>> looks;
    auto& look = (*looks)[static_cast<size_t>(light)];
    if (!look.empty()) return look;
    constexpr std::string_view Lamps[] = {"green", "yellow", "lamp_rear"};
    constexpr float Dark = 0.25f;
    for (auto& given : post.materials) {
        auto lamp = std::ranges::find(Lamps, given->name) - std::begin(Lamps);
        look.push_back(nullptr);
        if (lamp == std::ssize(Lamps)) continue;
        look.back() = std::make_shared<Material>(*given);
        auto& color = look.back()->color;
        if (lamp == static_cast<int>(light)) {
            look.back()->glow = 1;
        } else {
            color = {color.red * Dark, color.green * Dark, color.blue * Dark, 1};
            look.back()->glow = 0;
        }
    }
    return look;
}

}  // namespace

TrafficLight TrafficLights::At(const CityLane& lane, double time) {
    if (lane.phase < 0) return TrafficLight::Green;
    constexpr int Phases = 2;
    // Seconds by which each junction is ahead of the one before, so that they don't all change at once.
    constexpr double BetweenJunctions = 5;
    auto since = std::fmod(time + lane.junction * BetweenJunctions + lane.phase * Turn, Phases * Turn);
    if (since < Green) return TrafficLight::Green;
    return since < Green + Yellow ? TrafficLight::Yellow : TrafficLight::Red;
}

TrafficLight TrafficLights::Now(const CityLane& lane) { return At(lane, Clock::Current().Time()); }

/// Finds the nearest lane with lights whose traffic comes towards this post.
const CityLane* TrafficLights::FindLane() const {
    constexpr float MostMetres = 25, Opposite = -0.7f;
    auto place = Owner().Position();
    auto facing = Owner().Rotation() * Vector3{0, 0, 1};
    const CityLane* nearest = nullptr;
    auto least = MostMetres;
    for (auto& each : CityMap::Current().lanes) {
        if (each.phase < 0 || each.points.size() < 2) continue;
        auto along = Normalized(each.points[1] - each.points[0]);
        auto distance = (each.points[0] - place).Length();
        if (distance >= least || Dot(along, facing) > Opposite) continue;
        least = distance;
        nearest = &each;
    }
    return nearest;
}

void TrafficLights::OnFrame() {
    if (!lane) return;
    auto light = Now(*lane);
    if (std::exchange(shown, light) == light) return;
    if (auto view = Find<MeshView>()) view->materials = LookOf(light, *view->Shown());
}

void RegisterTrafficLights(TypeRegistry& types) { AddComponent<TrafficLights>(types, "Game.TrafficLights"); }

}  // namespace Game
