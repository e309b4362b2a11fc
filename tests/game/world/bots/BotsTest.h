#pragma once

#include "game/world/bots/AIWaypointSystem.h"
#include "platform/core/Random.h"
#include "platform/navigation/Navigator.h"
#include "tests/game/world/people/PeopleTest.h"

namespace Game {

/// The player and bots on a floor. There is no map, so they walk in straight lines.
class BotsTest : public PeopleTest {
protected:
    using Kind = PlayerAI::BotTypeEnum;
    using Action = PlayerAI::ActionsEnum;

    PlayerAI& MakeMind(const Vector3& place, Kind kind = Kind::Pedestrian, int group = 1) {
        auto path =
            kind == Kind::GuardShooter || kind == Kind::PatrolShooter ? "People/Guard" : "People/Pedestrian";
        auto object = World::Current().Copy(*assets.LoadTemplate(path));
        object->SetActive(false);
        object->SetPosition(place);
        auto mind = object->Find<PlayerAI>();
        mind->botType = kind;
        mind->allyGroupID = group;
        object->SetActive(true);
        return *mind;
    }

    static AIWaypointSystem& MakeWaypoint(const Vector3& place, SceneObject* parent = nullptr) {
        auto object = World::Current().Create("Waypoint", parent);
        object->SetPosition(place);
        return *object->Add<AIWaypointSystem>();
    }

    static float Between(const Component& a, const Component& b) {
        return (a.Owner().Position() - b.Owner().Position()).Length();
    }
};

}  // namespace Game
