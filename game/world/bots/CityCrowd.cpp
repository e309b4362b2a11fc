#include "game/world/bots/CityCrowd.h"

#include <algorithm>

#include "game/base/Alarm.h"
#include "game/base/Later.h"
#include "game/base/Pick.h"
#include "game/base/Smoothing.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/SpawnNPC.h"
#include "game/world/city/CityMap.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "platform/core/Random.h"
#include "platform/core/TypeSource.h"
#include "platform/models/ModelView.h"
#include "platform/navigation/Navigation.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

/// Gives a pedestrian random colours, so that people with the same model look different. No shirt is red:
/// that is the colour of the player's character.
void Dress(SceneObject& person) {
    constexpr Color Tops[]{{0.44f, 0.74f, 0.77f}, {0.96f, 0.72f, 0.25f}, {0.31f, 0.64f, 0.45f},
                           {0.25f, 0.49f, 0.77f}, {0.55f, 0.38f, 0.66f}, {0.93f, 0.9f, 0.83f},
                           {0.9f, 0.5f, 0.55f},   {0.3f, 0.36f, 0.45f}};
    constexpr Color Skins[]{{0.96f, 0.78f, 0.64f}, {0.84f, 0.61f, 0.43f}, {0.57f, 0.35f, 0.22f}};
    auto view = person.Find<ModelView>();
    if (!view) return;
    view->SetColor("top", Pick(Tops));
    view->SetColor("skin", Pick(Skins));
}

/// The nearest place that people can reach. A place between two waypoints may lie in a closed yard, which a
/// pedestrian couldn't leave.
Vector3 OnMap(const Vector3& place) {
    auto& map = Navigation::Current().map;
    auto nearest = map ? map->Nearest(place) : std::nullopt;
    if (!nearest) return place;
    return {nearest->place.x, place.y, nearest->place.z};  // keep place.y: the map's heights are inexact
}

}  // namespace

void CityCrowd::Describe(TypeBuilder<CityCrowd>& type) {
    type.Field<&CityCrowd::nearest>()
        .Field<&CityCrowd::unnoticed>()
        .Field<&CityCrowd::farthest>()
        .Field<&CityCrowd::hearing>();
}

void CityCrowd::OnCreate() {
    spawner = Find<SpawnNPC>();
    MakeWaypoints();
}

void CityCrowd::MakeWaypoints() {
    constexpr float Width = 2;  // metres; the width of the pavement on which people walk
    auto& walks = CityMap::Current().walks;
    for (auto& walk : walks) {
        auto object = World().CreateInactive("Waypoint", &Owner());
        object->SetPosition(walk.at);
        auto waypoint = object->Add<AIWaypointSystem>();
        waypoint->isCarWaypoint = false;
        auto zone = object->Add<Collider>();
        zone->isZone = true;
        zone->form = Form::Ball;
        zone->size = {Width, Width, Width};
        zone->SetEnabled(false);  // only its size is used, by GetRandomPosition()
        waypoints.emplace_back(waypoint);
    }
    for (size_t i = 0; i < walks.size(); ++i) {
        for (auto neighbour : walks[i].next)
            waypoints[i]->nextWaypoints.emplace_back(waypoints[static_cast<size_t>(neighbour)].Get());
    }
    for (auto& waypoint : waypoints) waypoint->Owner().SetActive(true);
}

void CityCrowd::OnEnable() { alarm = Alarm::OnRaisedEvent.Add(this, &CityCrowd::OnAlarm); }

/// Lets the pedestrians nearby run away. Those who are already running only avoid the new danger. Those who
/// are fighting aren't affected: their botType is Boxer.
void CityCrowd::OnAlarm(const Vector3& danger) {
    constexpr float Slowest = 0.6f;  // seconds; each pedestrian reacts after a random time up to this
    if (!spawner) return;
    // In a combat zone, they run away from its middle. If they ran away from a single fighter, they might run
    // towards another one.
    auto fight = CombatZone::At(danger);
    auto from = fight ? fight->Owner().Position() : danger;
    for (auto& each : spawner->npcSpawned) {
        if (!each || !each->Owner().IsActive() || each->botType != PlayerAI::BotTypeEnum::Pedestrian)
            continue;
        auto isRunning = each->isfearful || each->forceRunning;
        if ((each->Owner().Position() - danger).Length() > hearing) continue;
        if (isRunning) {
            each->KeepAwayFrom(from);
            continue;
        }
        each->isfearful = true;
        AfterSeconds(*each, Random::Current().Range(0.0f, Slowest), [from](PlayerAI& who) {
            // If he was hit in the meantime, he is already running, and isfearful is false.
            if (who.isfearful) who.FleeFrom(from);
        });
    }
}

void CityCrowd::OnFrame() {
    auto player = Player::Instance->Get();
    if (!player || !spawner || spawner->npcSpawned.empty()) return;
    auto center = player->Owner().Position();
    // Metres. If the player moves further in one frame, he has respawned or begun a mission: fill the streets
    // around his new place.
    constexpr float Jump = 30;
    if ((center - lastCenter).Length() > Jump) isFilled = false;
    lastCenter = center;
    // If the player has changed his character, replace the pedestrians who look like the new one.
    if (played.Get() != player) isFilled = false;
    played = player;
    auto& people = spawner->npcSpawned;
    // Check one pedestrian per frame, but all of them when the streets have to be filled.
    for (auto looks = isFilled ? 1 : people.size(); looks > 0; --looks) {
        next = (next + 1) % people.size();
        auto& each = people[next];
        auto isAround = each && (each->Owner().Position() - center).Length() < farthest;
        if (isAround && (isFilled || !SpawnNPC::IsPlayersDouble(each->Owner()))) continue;
        Replace(next, center);
    }
    isFilled = true;
}

/// Replaces a pedestrian. When the streets are being filled, the new one starts somewhere between two
/// waypoints, otherwise at a waypoint out of the player's view.
void CityCrowd::Replace(size_t who, const Vector3& center) {
    auto place = FindPlace(center);
    auto& before = spawner->npcSpawned[who];
    // The player's double has to go even where there is no room for others: somebody else takes his place.
    if (!place && before && SpawnNPC::IsPlayersDouble(before->Owner())) place = before->currentWaypoint;
    auto fresh = place ? spawner->Replace(who, place) : nullptr;
    if (!fresh) return;
    auto& object = fresh->Owner();
    auto way = fresh->_targetedWaypoint->Owner().Position() - object.Position();
    if (!isFilled) object.SetPosition(OnMap(object.Position() + way * Random::Current().Unit()));
    TurnTowards(object, way, 1);
    Dress(object);
    object.SetActive(true);
}

/// Returns a random waypoint where a new pedestrian can appear without being noticed, or any waypoint around
/// the player while the streets are being filled. Tries only a few waypoints. Returns null if each of them is
/// crowded, or near the player and in his view.
AIWaypointSystem* CityCrowd::FindPlace(const Vector3& center) const {
    std::vector<AIWaypointSystem*> around;
    for (auto& waypoint : waypoints) {
        auto distance = (waypoint->Owner().Position() - center).Length();
        if (distance > nearest * (isFilled ? 1.0f : 0.3f) && distance < farthest * 0.9f)
            around.push_back(waypoint);
    }
    // No pedestrian appears in a combat zone.
    std::erase_if(around, [](auto waypoint) { return CombatZone::At(waypoint->Owner().Position()); });
    constexpr int Tries = 5;
    AIWaypointSystem* distant = nullptr;  // where the player would see a new pedestrian, but only from afar
    for (int i = 0; i < Tries && !around.empty(); ++i) {
        auto drawn = Pick(around);
        auto place = drawn->Owner().Position();
        if (IsCrowded(place)) continue;
        if (!isFilled || !IsSeen(place)) return drawn;
        if ((place - center).Length() > unnoticed) distant = drawn;
    }
    return distant;
}

/// Whether enough people are near a place. Where there are few footpaths, this keeps the streets emptier.
bool CityCrowd::IsCrowded(const Vector3& place) const {
    constexpr float Around = 8;  // metres
    constexpr int Enough = 2;
    auto isNear = [&](auto& each) { return each && (each->Owner().Position() - place).Length() < Around; };
    return std::ranges::count_if(spawner->npcSpawned, isNear) >= Enough;
}

bool CityCrowd::IsSeen(const Vector3& place) {
    auto camera = Scenery::Current().CurrentCamera();
    if (!camera) return false;
    // `Head`: height of a person's head in metres. `Aside`: cosine of the largest angle from the view's
    // centre that is visible.
    constexpr float Head = 1.6f, Aside = 0.55f;
    auto& eye = camera->Owner();
    auto way = place + Vector3{0, Head, 0} - eye.Position();
    auto distance = way.Length();
    if (Dot(Normalized(way), eye.Rotation() * Vector3{0, 0, 1}) < Aside) return false;
    return !Physics::Current().Cast({eye.Position(), Normalized(way), distance}, 1);
}

void RegisterCityCrowd(TypeRegistry& types) { AddComponent<CityCrowd>(types, "Game.CityCrowd"); }

}  // namespace Game
