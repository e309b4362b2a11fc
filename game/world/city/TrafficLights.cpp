#include "game/world/city/TrafficLights.h"

#include <cmath>
#include <limits>

#include "platform/core/Clock.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

constexpr double Green = 10, Yellow = 2, AllRed = 2;  // seconds
constexpr double Turn = Green + Yellow + AllRed;

}  // namespace

TrafficLight TrafficLights::At(const CityLane& lane, double time) {
    if (lane.phase < 0) return TrafficLight::Green;
    constexpr int Phases = 2;
    constexpr double BetweenJunctions = 5;  // not all of the city at once
    auto since = std::fmod(time + lane.junction * BetweenJunctions + lane.phase * Turn, Phases * Turn);
    if (since < Green) return TrafficLight::Green;
    return since < Green + Yellow ? TrafficLight::Yellow : TrafficLight::Red;
}

TrafficLight TrafficLights::Now(const CityLane& lane) { return At(lane, Clock::Current().Time()); }

void TrafficLights::Add(MeshView& post) {
    constexpr float MostMetres = 25, Opposite = -0.7f;
    auto place = post.Owner().Position();
    auto facing = post.Owner().Rotation() * Vector3{0, 0, 1};
    const CityLane* nearest = nullptr;
    auto least = MostMetres;
    for (auto& lane : CityMap::Current().lanes) {
        if (lane.phase < 0 || lane.points.size() < 2) continue;
        auto along = Normalized(lane.points[1] - lane.points[0]);
        auto distance = (lane.points[0] - place).Length();
        if (distance >= least || Dot(along, facing) > Opposite) continue;
        least = distance;
        nearest = &lane;
    }
    if (!nearest) return;
    auto light = Now(*nearest);
    post.materials = LookOf(light, post);
    posts.push_back({&post, nearest, light});
}

void TrafficLights::OnFrame() {
    for (auto& post : posts) {
        auto light = Now(*post.lane);
        if (light == post.shown || !post.view) continue;
        post.shown = light;
        post.view->materials = LookOf(light, *post.view);
    }
}

/// Shared by all posts that show the same: one lamp glows, the others are dark.
const TrafficLights::Look& TrafficLights::LookOf(TrafficLight light, const MeshView& post) {
    auto& look = looks[static_cast<size_t>(light)];
    if (!look.empty()) return look;
    constexpr std::string_view Lamps[] = {"green", "yellow", "lamp_rear"};
    constexpr float Dark = 0.25f;
    for (auto& given : post.Shown()->materials) {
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

void RegisterTrafficLights(TypeRegistry& types) { AddComponent<TrafficLights>(types, "Game.TrafficLights"); }

}  // namespace Game
