#include "game/world/bots/CarAI.h"

#include <algorithm>
#include <cmath>

#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/vehicles/CarController.h"
#include "platform/physics/Body.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

/// Wanders smoothly between 0 and 1, the same way each time.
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
        .Method("StopDriving", &CarAI::StopDriving);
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

void CarAI::SetWaypoint(AIWaypointSystem* waypoint) {
    currentWaypoint = waypoint ? &waypoint->Owner() : nullptr;
}

void CarAI::OnStep() {
    if (blockCar || !carController || !carController->isControlledByCarAi) return;
    auto body = carController->Find<Body>();
    if (!currentWaypoint || !canDrive || !body) {
        carController->verticalInput = 0;
        carController->brakingForceInput = 1;
        return;
    }
    Steer();
    // What is in the way has been told after the last step, and is told anew after this one.
    if (std::exchange(isBraking, false)) return;
    carController->brakingForceInput = 0;
    auto speed = body->Velocity().Length() * 3.6f;
    accel = std::clamp((desiredSpeed - speed) * 0.4f, -1.0f, 1.0f);
    accel *= 0.9f + 0.1f * Wandering(0.1 * World().Time().Time());
    carController->verticalInput = accel;
}

void CarAI::Steer() {
    constexpr float FullLock = 40;  // degrees aside
    offsetTargetPos = currentWaypoint->Position();
    localTarget = Owner().ToWorld().Inverse().Apply(offsetTargetPos);
    targetAngle = std::atan2(localTarget.x, localTarget.z) / DegreesToRadians / FullLock;
    steer = std::clamp(targetAngle * steeringSensitivity, -1.0f, 1.0f);
    carController->horizontalInput = steer;
}

void RegisterCarAI(TypeRegistry& types) { AddComponent<CarAI>(types, "Game.CarAI"); }

}  // namespace Game
