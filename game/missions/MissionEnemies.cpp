#include "game/missions/MissionEnemies.h"

#include <algorithm>
#include <cmath>

#include "game/base/Pick.h"
#include "game/base/PlaceCopy.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/people/Health.h"
#include "game/world/weapons/Weapon.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/core/Random.h"
#include "platform/navigation/Navigation.h"

namespace Game {

namespace {

void Strengthen(PlayerAI& enemy, float factor) {
    if (auto health = enemy.Find<Health>()) {
        health->UpdateHealth(static_cast<float>(Random::Current().Range(100, 200)));
    }
    auto weapons = enemy.Find<WeaponsController>();
    if (weapons && weapons->currentWeapon) {
        weapons->currentWeapon->damage = factor * static_cast<float>(Random::Current().Range(10, 15));
    }
}

/// A place near `middle` for the next enemy. `others` is the number of enemies who were placed there
/// before. All of them are about an arm's length apart.
Vector3 PlaceBeside(const Vector3& middle, std::ptrdiff_t others) {
    // `ArmsLength` is in metres. `Turn` is the golden angle in degrees, which spreads the places evenly.
    constexpr float ArmsLength = 0.9f, Turn = 137.5f;
    auto number = static_cast<float>(others);
    auto place = middle + Quaternion::AngleAxis(Turn * number, {0, 1, 0}) *
                              Vector3{0, 0, ArmsLength * std::sqrt(number)};
    auto& map = Navigation::Current().map;
    auto start = map && others > 0 ? map->Nearest(middle) : std::nullopt;
    if (!start) return place;
    auto there = map->Walk(*start, place).place;  // stops at walls
    return {there.x, middle.y, there.z};          // not there.y: the map's heights are inexact
}

}  // namespace

std::vector<PlayerAI*> MissionEnemies::Spawn(SceneObject& mission, PlayerAI::BotTypeEnum kind,
                                             float difficulty) const {
    if (waypointParent) {
        waypoints.clear();
        for (auto waypoint : waypointParent->FindAllBelow<AIWaypointSystem>(true)) {
            waypoints.emplace_back(waypoint);
        }
    }
    std::vector<PlayerAI*> enemies;
    if (templates.empty() || waypoints.empty()) return enemies;
    auto hard = std::clamp(difficulty, 0.0f, 1.0f);
    auto count = std::lrint(5 + 15 * hard);
    for (long i = 0; i < count; ++i) {
        auto waypoint = Pick(waypoints).Get();
        auto original = Pick(templates).Get();
        if (!waypoint || !original) continue;
        auto others =
            std::ranges::count(enemies, waypoint, [](auto enemy) { return enemy->_targetedWaypoint.Get(); });
        auto place = PlaceBeside(waypoint->Owner().Position(), others);
        auto object = CopyTo(original->Owner(), place, {}, &mission);
        object->SetActive(true);
        auto enemy = object->Find<PlayerAI>();
        enemy->botType = kind;
        enemy->_targetedWaypoint = waypoint;
        Strengthen(*enemy, 1 + hard);
        if (combatZone) combatZone->guards.emplace_back(enemy);
        enemies.push_back(enemy);
    }
    return enemies;
}

}  // namespace Game
