#include "game/world/bots/AIWaypointSystem.h"

#include <algorithm>
#include <limits>

#include "game/base/Static.h"
#include "game/base/WeightedRandomBag.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/people/Player.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"

namespace Game {

static Static<std::vector<WeakRef<AIWaypointSystem>>> waypoints;

Vector3 AIWaypointSystem::InsideBall() {
    auto& chance = Random::Current();
    while (true) {
        Vector3 point{chance.Range(-1.0f, 1.0f), chance.Range(-1.0f, 1.0f), chance.Range(-1.0f, 1.0f)};
        if (Dot(point, point) <= 1) return point;
    }
}

AIWaypointSystem* AIWaypointSystem::NearestForWalkers(const Vector3& place) {
    // Metres by which a waypoint counts as further away if at most one way leads on from it. Such a waypoint
    // is a dead end or belongs to a mission. People who follow a mission's waypoints stand still when it
    // ends, because the waypoints vanish with it.
    constexpr float DeadEnd = 1000;
    AIWaypointSystem* closest = nullptr;
    auto nearest = std::numeric_limits<float>::infinity();
    for (auto& waypoint : *waypoints) {
        if (!waypoint || waypoint->isCarWaypoint || !waypoint->IsActive()) continue;
        auto distance = (waypoint->Owner().Position() - place).Length();
        if (waypoint->nextWaypoints.size() < 2) distance += DeadEnd;
        if (distance >= nearest) continue;
        nearest = distance;
        closest = waypoint;
    }
    return closest;
}

void AIWaypointSystem::Describe(TypeBuilder<AIWaypointSystem>& type) {
    type.Field<&AIWaypointSystem::nextWaypoints>()
        .Field<&AIWaypointSystem::isCarWaypoint>()
        .Field<&AIWaypointSystem::drawGizmos>();
}

void AIWaypointSystem::OnCreate() {
    auto isOfEndedScene = !waypoints->empty() && !waypoints->front();
    if (isOfEndedScene) std::erase_if(*waypoints, [](auto& each) { return !each; });
    waypoints->emplace_back(this);
    std::erase_if(nextWaypoints, [this](auto& next) { return !next || next.Get() == this; });
}

void AIWaypointSystem::OnEnter(Collider& other) {
    if (isCarWaypoint) {
        // Remove waypoints that have been destroyed since the last car came by.
        std::erase_if(nextWaypoints, [](auto& next) { return !next; });
        auto driver = nextWaypoints.empty() ? nullptr : other.Owner().FindUpward<CarAI>();
        if (!driver) return;
        nextWaypointIndex = Random::Current().Range(0, static_cast<int>(nextWaypoints.size()));
        driver->SetWaypoint(nextWaypoints[static_cast<size_t>(nextWaypointIndex)]);
        return;
    }
    auto walker = other.Owner().Find<PlayerAI>();
    auto player = other.Owner().Find<Player>();
    if (walker && walker->allowAIWaypoint && !(player && player->isPlayer)) walker->currentWaypoint = this;
}

AIWaypointSystem* AIWaypointSystem::GetNextAIWaypoint(const Vector3& playerDir) {
    constexpr float Least = 0.1f;
    WeightedRandomBag<AIWaypointSystem*> bag;
    for (auto& next : nextWaypoints) {
        if (next)
            bag.AddEntry(next,
                         std::max(Dot(playerDir, next->Owner().Position() - Owner().Position()), Least));
    }
    auto drawn = bag.GetRandom();
    return drawn ? drawn : this;
}

AIWaypointSystem* AIWaypointSystem::GetNextAwayFrom(const Vector3& danger) {
    // Metres. A way may lead towards the danger at first, but after one metre it must lead away from it.
    constexpr float Least = -1;
    auto here = Owner().Position(), away = here - danger;
    AIWaypointSystem* best = this;
    auto most = Least;
    for (auto& next : nextWaypoints) {
        if (!next) continue;
        auto way = next->Owner().Position() - here;
        auto passed = Dot(way, away) / std::max(way.Length(), 1e-3f);
        if (passed <= most) continue;
        most = passed;
        best = next;
    }
    return best;
}

Vector3 AIWaypointSystem::GetRandomPosition() const {
    constexpr float Inner = 0.8f;  // share of the zone's radius; keeps the position away from the edge
    auto zone = Find<Collider>();
    if (!zone) return Owner().Position();
    auto radius = zone->form == Form::Ball ? zone->size.x / 2 : std::min(zone->size.x, zone->size.z);
    auto offset = InsideBall() * (radius * Owner().Scale().x);
    return Owner().Position() + Vector3{offset.x, 0, offset.z} * Inner;
}

void RegisterAIWaypointSystem(TypeRegistry& types) {
    AddComponent<AIWaypointSystem>(types, "Game.AIWaypointSystem");
}

}  // namespace Game
