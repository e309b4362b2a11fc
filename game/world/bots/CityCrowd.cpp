#include "game/world/bots/CityCrowd.h"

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

/// Not the same shirt and face for all who share a model. Nobody wears the hero's red: one would look for
/// oneself among them.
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

/// A straight way between two places may lead through a yard that has no gate.
Vector3 OnMap(const Vector3& place) {
    auto& map = Navigation::Current().map;
    auto nearest = map ? map->Nearest(place) : std::nullopt;
    if (!nearest) return place;
    return {nearest->place.x, place.y, nearest->place.z};  // the map knows heights roughly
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
    constexpr float Width = 2;  // of a pavement's free part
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
        zone->SetEnabled(false);  // it only tells how wide the place is: nobody has to notice who passes
        waypoints.emplace_back(waypoint);
    }
    for (size_t i = 0; i < walks.size(); ++i) {
        for (auto neighbour : walks[i].next)
            waypoints[i]->nextWaypoints.emplace_back(waypoints[static_cast<size_t>(neighbour)].Get());
    }
    for (auto& waypoint : waypoints) waypoint->Owner().SetActive(true);
}

void CityCrowd::OnEnable() { alarm = Alarm::OnRaisedEvent.Add(this, &CityCrowd::OnAlarm); }

/// Those who were hit run already, or fight.
void CityCrowd::OnAlarm(const Vector3& danger) {
    constexpr float Slowest = 0.6f;  // seconds until somebody has understood
    if (!spawner) return;
    // In a fight, who ran from one would run into another.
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
            if (who.isfearful) who.FleeFrom(from);  // or somebody has hit him meanwhile
        });
    }
}

void CityCrowd::OnFrame() {
    auto player = Player::Instance->Get();
    if (!player || !spawner || spawner->npcSpawned.empty()) return;
    auto center = player->Owner().Position();
    constexpr float Jump = 30;  // metres in a frame: a respawn, or a mission's start
    if ((center - lastCenter).Length() > Jump) isFilled = false;
    lastCenter = center;
    // Somebody else is played: his doubles among those who are there go.
    if (played.Get() != player) isFilled = false;
    played = player;
    auto& people = spawner->npcSpawned;
    // One per frame, but all of the first ones at once.
    for (auto looks = isFilled ? 1 : people.size(); looks > 0; --looks) {
        next = (next + 1) % people.size();
        auto& each = people[next];
        auto isAround = each && (each->Owner().Position() - center).Length() < farthest;
        if (isAround && (isFilled || !SpawnNPC::IsPlayersDouble(each->Owner()))) continue;
        Replace(next, center);
    }
    isFilled = true;
}

/// The first ones are on their way already, the others begin where nobody looks.
void CityCrowd::Replace(size_t who, const Vector3& center) {
    auto place = FindPlace(center);
    auto fresh = place ? spawner->Replace(who, place) : nullptr;
    if (!fresh) return;
    auto& object = fresh->Owner();
    auto way = fresh->_targetedWaypoint->Owner().Position() - object.Position();
    if (!isFilled) object.SetPosition(OnMap(object.Position() + way * Random::Current().Unit()));
    TurnTowards(object, way, 1);
    Dress(object);
    object.SetActive(true);
}

/// None when chance found no good one.
AIWaypointSystem* CityCrowd::FindPlace(const Vector3& center) const {
    std::vector<AIWaypointSystem*> around;
    for (auto& waypoint : waypoints) {
        auto distance = (waypoint->Owner().Position() - center).Length();
        if (distance > nearest * (isFilled ? 1.0f : 0.3f) && distance < farthest * 0.9f)
            around.push_back(waypoint);
    }
    // Nobody strolls into a fight.
    std::erase_if(around, [](auto waypoint) { return CombatZone::At(waypoint->Owner().Position()); });
    constexpr int Tries = 3;
    for (int i = 0; i < Tries && !around.empty(); ++i) {
        auto drawn = Pick(around);
        auto place = drawn->Owner().Position();
        if (!isFilled || (place - center).Length() > unnoticed || !IsSeen(place)) return drawn;
    }
    return nullptr;
}

bool CityCrowd::IsSeen(const Vector3& place) const {
    auto camera = Scenery::Current().CurrentCamera();
    if (!camera) return false;
    constexpr float Head = 1.6f, Aside = 0.55f;  // metres; cosine of what no screen shows
    auto& eye = camera->Owner();
    auto way = place + Vector3{0, Head, 0} - eye.Position();
    auto distance = way.Length();
    if (Dot(Normalized(way), eye.Rotation() * Vector3{0, 0, 1}) < Aside) return false;
    return !Physics::Current().Cast({eye.Position(), Normalized(way), distance}, 1);
}

void RegisterCityCrowd(TypeRegistry& types) { AddComponent<CityCrowd>(types, "Game.CityCrowd"); }

}  // namespace Game
