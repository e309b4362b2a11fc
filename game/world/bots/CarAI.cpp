#include "game/world/bots/CarAI.h"

#include <algorithm>
#include <cmath>

#include "game/base/GameState.h"
#include "game/base/Smoothing.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/CarController.h"
#include "platform/device/Screen.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

// What a car does that doesn't come nearer to its waypoint, for example because it was pushed off its lane.
// The numbers are seconds since it last came nearer:
//
//     BacksAfter      it reverses
//     DrivesOnAfter   it drives forwards again
//     ReturnsAfter    it is moved to its waypoint
constexpr float BacksAfter = 3, DrivesOnAfter = 5, ReturnsAfter = 12;

/// Smooth noise between 0 and 1, which varies the car's speed. The same time always gives the same value.
float Wandering(double time) {
    auto whole = std::floor(time);
    auto share = static_cast<float>(time - whole);
    auto at = [](double place) {
        auto value = std::sin(place * 12.9898) * 43758.5453;
        return static_cast<float>(value - std::floor(value));
    };
    auto from = at(whole), to = at(whole + 1);
    return from + (to - from) * share * share * (3 - 2 * share);
}

}  // namespace

void CarAI::Describe(TypeBuilder<CarAI>& type) {
    type.Field<&CarAI::desiredSpeed>()
        .Field<&CarAI::steeringSensitivity>()
        .Field<&CarAI::ignoreObstacles>()
        .Field<&CarAI::currentWaypoint>()
        .Field<&CarAI::carController>()
        .Field<&CarAI::Raycastheight>()
        .Field<&CarAI::DisatanceUntilStop>()
        .Field<&CarAI::ObstaclesLayerMask>()
        .Field<&CarAI::blockCar>()
        .Method("AllowDriving", &CarAI::AllowDriving)
        .Method("StopDriving", &CarAI::StopDriving)
        .Method("SetWaypoint", &CarAI::SetWaypoint)
        .Method("Brake", &CarAI::Brake);
}

void CarAI::OnCreate() {
    if (!carController) carController = Find<CarController>();
}

void CarAI::StopDriving() {
    canDrive = false;
    if (carController) carController->horizontalInput = carController->verticalInput = 0;
}

void CarAI::Brake(float brakingForceInput) {
    isBraking = brakingForceInput > 0;
    if (!carController) return;
    if (isBraking) carController->verticalInput = 0;
    carController->brakingForceInput = brakingForceInput;
}

void CarAI::SetWaypoint(const Ref<AIWaypointSystem>& waypoint) {
    currentWaypoint = waypoint ? &waypoint->Owner() : nullptr;
}

void CarAI::OnStep() {
    if (blockCar || !carController || !carController->isControlledByCarAi) return;
    auto body = carController->Find<Body>();
    if (!currentWaypoint || !canDrive || pace <= 0 || !body || GameState::IsPlayerAway) {
        carController->verticalInput = 0;
        carController->brakingForceInput = 1;
        astray = 0;
        return;
    }
    Steer();
    // AISensor sets isBraking again in each physics step in which an obstacle is ahead: then keep braking.
    if (std::exchange(isBraking, false)) return;
    carController->brakingForceInput = 0;
    auto speed = body->Velocity().Length() * 3.6f;
    accel = std::clamp((desiredSpeed * pace - speed) * 0.4f, -1.0f, 1.0f);
    accel *= 0.9f + 0.1f * Wandering(0.1 * World().Time().Time());
    carController->verticalInput = accel;
    CountAstray();
    if (astray > ReturnsAfter) return ReturnToLane();
    if (astray < BacksAfter || astray > DrivesOnAfter) return;
    carController->verticalInput = -1;
    carController->horizontalInput = -steer;
}

void CarAI::CountAstray() {
    constexpr float Nearer = 0.5f;
    auto distance = (currentWaypoint->Position() - Owner().Position()).Length();
    astray += Clock::FixedStep();
    if (approached.Get() == currentWaypoint.Get() && distance > nearest - Nearer) return;
    approached = currentWaypoint;
    nearest = distance;
    astray = 0;
}

bool CarAI::IsInSight(const Vector3& place) {
    constexpr float Far = 80;  // metres; a car that is further away isn't noticed
    auto camera = Scenery::Current().CurrentCamera();
    if (!camera || (camera->Owner().Position() - place).Length() > Far) return false;
    auto shown = camera->ToScreen(place);
    auto size = Screen::Current().Size();
    return shown.z > 0 && shown.x > 0 && shown.x < size.x;
}

bool CarAI::IsTaken(const Vector3& place) const {
    constexpr float Room = 3;
    return std::ranges::any_of(Physics::Current().Within(place + Vector3{0, 1, 0}, Room), [&](auto near) {
        SceneObject& other = near->Owner();
        return !other.IsBelow(Owner()) && (other.FindUpward<Body>() || other.FindUpward<Health>());
    });
}

/// Moves the car to its waypoint at once, if the player can't see that. If something stands there, the car
/// heads for the next waypoint instead, because the obstacle may never move.
void CarAI::ReturnToLane() {
    auto place = currentWaypoint->Position();
    auto waypoint = currentWaypoint->Find<AIWaypointSystem>();
    auto hasNext = waypoint && !waypoint->nextWaypoints.empty() && waypoint->nextWaypoints.front();
    if (IsInSight(Owner().Position()) || IsInSight(place)) {
        astray = BacksAfter;  // the player would see the jump: reverse and drive on again
        return;
    }
    if (IsTaken(place)) {
        astray = ReturnsAfter - 1;
        if (hasNext) SetWaypoint(waypoint->nextWaypoints.front());
        return;
    }
    auto way =
        hasNext ? waypoint->nextWaypoints.front()->Owner().Position() - place : place - Owner().Position();
    auto body = carController->Find<Body>();
    body->SetVelocity({});
    body->SetTurning({});
    Owner().SetPosition(place + Vector3{0, 0.4f, 0});
    TurnTowards(Owner(), way, 1);
    astray = 0;
}

void CarAI::Steer() {
    // Degrees between the car's direction and the waypoint. From here on, the wheels are turned fully.
    constexpr float FullLock = 40;
    offsetTargetPos = currentWaypoint->Position();
    localTarget = Owner().ToWorld().Inverse().Apply(offsetTargetPos);
    targetAngle = std::atan2(localTarget.x, localTarget.z) / DegreesToRadians / FullLock;
    steer = std::clamp(targetAngle * steeringSensitivity, -1.0f, 1.0f);
    carController->horizontalInput = steer;
}

void RegisterCarAI(TypeRegistry& types) { AddComponent<CarAI>(types, "Game.CarAI"); }

}  // namespace Game
