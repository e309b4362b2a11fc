#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/navigation/Navigator.h"
#include "platform/scene/World.h"

// How frightened bots behave: they run away, put their hands up or drive faster, and calm down again.

namespace Game {

void PlayerAI::FearfulWalk() {
    Resume(3);
    if (!animator()) return;
    animator()->ResetTrigger("FearfulRunning");
    animator()->SetLayerWeight(2, 1);
    animator()->Trigger("FearfulWalk");
}

void PlayerAI::ForceFearfulRunning() {
    forceIdle = false;
    forceRunning = true;
    ChangeAction(ActionsEnum::Running);
    Moving(maxMoveSpeed);
}

void PlayerAI::HandsUp() {
    if (agent) {
        agent->Halt(true);
        agent->SetVelocity({});
    }
    Stop();
    if (!animator()) return;
    animator()->SetLayerWeight(2, 1);
    if (animator()->State(2) != "HandsUp") animator()->Play("HandsUp");
}

void PlayerAI::EndHandsUpRoutine() { After(3.14f, &PlayerAI::EndHandsUp); }

void PlayerAI::EndHandsUp() {
    HasHandsUp = false;
    if (animator()) animator()->ResetTrigger("HandsUp");
    EndFearfulness();
    if (!playerInteraction() || !playerInteraction()->inVehicle()) {
        Moving(6);
        return;
    }
    isfearful = true;
    OnArrival(&PlayerAI::OnReachedDefaultTarget);
    if (_targetedVehicle) _targetedVehicle->RequestExiting(*playerInteraction(), false);
    SetNavmeshTarget(FallbackPoint());
    if (animator()) animator()->SetLayerWeight(2, 0);
    RunOutOfVehicle();
}

static constexpr float Fright = 20;  // seconds for which a bot avoids a danger

void PlayerAI::KeepAwayFrom(const Vector3& danger) {
    avoided = danger;
    avoidsUntil = World().Time().Time() + Fright;
}

/// Runs like a pedestrian who was hit, but only for the time `Fright`.
void PlayerAI::FleeFrom(const Vector3& danger) {
    // The bot first runs to a waypoint: the nearest one to the point that lies this many metres from him, in
    // the direction away from the danger.
    constexpr float Away = 10;
    isfearful = !IsUnconscious();
    if (!isfearful) return;
    Initializing();  // needed if the bot was created in this frame
    KeepAwayFrom(danger);
    auto place = Owner().Position(), way = place - danger;
    way.y = 0;
    _targetedWaypoint = AIWaypointSystem::NearestForWalkers(place + Normalized(way) * Away);
    SetNextWaypoint(_targetedWaypoint, "Running");
    ForceFearfulRunning();
    After(Fright, &PlayerAI::EndFlight);
}

void PlayerAI::EndFlight() {
    if (std::exchange(isfearful, false)) forceRunning = false;
}

void PlayerAI::EndFearfulness() { After(30, &PlayerAI::CalmDown); }
void PlayerAI::EndFearfulWalking() { After(5, &PlayerAI::CalmSteps); }
void PlayerAI::EndFastDriving() { After(20, &PlayerAI::CalmDriving); }

void PlayerAI::CalmDriving() {
    constexpr float Calm = 12;  // km/h; the normal speed
    if (_targetedVehicle && _targetedVehicle->_carAI) {
        _targetedVehicle->_carAI->ignoreObstacles = false;
        _targetedVehicle->_carAI->desiredSpeed = Calm;
    }
    isfearful = false;
}

}  // namespace Game
