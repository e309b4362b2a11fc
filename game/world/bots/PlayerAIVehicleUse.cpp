#include "game/base/Later.h"
#include "game/world/bots/AIWaypointSystem.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/scene/World.h"

// How bots use vehicles:
//
//  1. GetInTheVehicle() lets the bot run to the door of a seat.
//  2. There, it calls VehicleSync::RequestEntering() and sits down. If it sits on the driver's seat, CarAI
//     drives the car.
//  3. When the bot gets out or is dragged out, it runs from waypoint to waypoint, or to FallbackPoint().
//
// VehicleSync contains the seats and doors.

namespace Game {

void PlayerAI::OnArrival(void (PlayerAI::*then)()) {
    OnDestinationTargetReachedEvent.Remove(this, then);
    OnDestinationTargetReachedEvent.Add(this, then);
}

void PlayerAI::After(float seconds, void (PlayerAI::*then)()) {
    AfterSeconds(*this, seconds, [then](PlayerAI& self) { (self.*then)(); });
}

// Getting in

void PlayerAI::GetInTheVehicle(VehicleSync* vehicle, bool freeSeat) {
    if (!vehicle || vehicle->_seats.empty()) return;
    auto& seats = vehicle->_seats;
    if (!freeSeat) {
        seatID = 0;
        SetNavmeshTarget(seats[0].EnterPoint);
    }
    for (size_t i = 0; freeSeat && i < seats.size(); ++i) {
        if (seats[i].PlayerSitting()) continue;
        seatID = static_cast<int32_t>(i);
        SetNavmeshTarget(seats[i].EnterPoint);
    }
    _targetedVehicle = vehicle;
    OnArrival(&PlayerAI::OnReachedDesiredVehicle);
    RunToCar();
    ChangeAction(ActionsEnum::Running);
}

void PlayerAI::OnReachedDesiredVehicle() {
    OnDestinationTargetReachedEvent.Remove(this, &PlayerAI::OnReachedDesiredVehicle);
    if (_targetedVehicle && playerInteraction())
        _targetedVehicle->RequestEntering(seatID, *playerInteraction(), false, false, false);
}

// Getting out

static SceneObject* FindTagged(SceneObject& object, std::string_view tag) {
    if (!object.IsActive()) return nullptr;
    if (object.Tag() == tag) return &object;
    for (auto child : object.Children()) {
        if (auto found = FindTagged(*child, tag)) return found;
    }
    return nullptr;
}

/// The scene's object with the tag BOTWAYPOINT, or else the nearest waypoint for pedestrians.
SceneObject* PlayerAI::FallbackPoint() const {
    for (auto& scene : World().Scenes()) {
        for (auto root : scene->Roots()) {
            if (auto found = FindTagged(*root, "BOTWAYPOINT")) return found;
        }
    }
    auto waypoint = AIWaypointSystem::NearestForWalkers(Owner().Position());
    return waypoint ? &waypoint->Owner() : nullptr;
}

void PlayerAI::ServerEvent_GotKickedOutOfCar() {
    // Needed if the bot was created in this frame, like the driver of a TrafficCar.
    Initializing();
    OnDestinationTargetReachedEvent.Remove(this, &PlayerAI::OnReachedDesiredVehicle);
    OnArrival(&PlayerAI::OnReachedDefaultTarget);
    if (!runToWaypointAfterOutOfVehicle) {
        SetNavmeshTarget(FallbackPoint());
        RunOutOfVehicle();
        return;
    }
    if (!_targetedWaypoint) {
        auto place = FallbackPoint();
        _targetedWaypoint = place ? place->Find<AIWaypointSystem>() : nullptr;
        // If no way leads on from the fallback point, people who were dragged out of cars would gather there.
        if (!_targetedWaypoint || _targetedWaypoint->nextWaypoints.empty())
            _targetedWaypoint = AIWaypointSystem::NearestForWalkers(Owner().Position());
    }
    if (!_targetedWaypoint) return;
    SetNextWaypoint(_targetedWaypoint, "Running");
    ForceFearfulRunning();
}

void PlayerAI::OnReachedDefaultTarget() {
    OnDestinationTargetReachedEvent.Remove(this, &PlayerAI::OnReachedDefaultTarget);
    Stop();
}

void PlayerAI::RunOutOfVehicle() {
    constexpr float Speed = 6;
    if (stopAfterOutOfVehicle) {
        ForceIdle();
        return;
    }
    Resume(Speed);
    if (animator()) animator()->ResetTrigger("FearfulWalk");
    After(3, &PlayerAI::RaiseArmsInFlight);
}

void PlayerAI::RaiseArmsInFlight() {
    if (!animator() || IsUnconscious()) return;
    animator()->SetLayerWeight(2, 1);
    animator()->Play("FearfulRunning");
}

void PlayerAI::ForceExitVehicle() {
    if (!_targetedVehicle || !playerInteraction()) return;
    std::exchange(_targetedVehicle, nullptr)->RequestExiting(*playerInteraction(), false);
    SetNavmeshTarget(FallbackPoint());
    if (animator()) animator()->SetLayerWeight(2, 0);
    RunOutOfVehicle();
}

}  // namespace Game
