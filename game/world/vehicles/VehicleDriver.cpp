#include "game/world/vehicles/VehicleDriver.h"

#include <algorithm>

#include "game/base/GameState.h"
#include "game/base/IHintArrow.h"
#include "game/base/PlaceCopy.h"
#include "game/world/controls/DesktopInput.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/Seat.h"
#include "game/world/vehicles/VehicleController.h"
#include "game/world/vehicles/VehicleStats.h"
#include "platform/animation/Animator.h"
#include "platform/physics/Body.h"

namespace Game {

void CameraParameters::Describe(TypeBuilder<CameraParameters>& type) {
    type.Field<&CameraParameters::vehicleRigidbody>()
        .Field<&CameraParameters::cameraFollowTarget>()
        .Field<&CameraParameters::distance>()
        .Field<&CameraParameters::height>()
        .Field<&CameraParameters::swingsRound>();
}

void VehicleDriver::Describe(TypeBuilder<VehicleDriver>& type) {
    type.Field<&VehicleDriver::OnDriverEnterEvent>()
        .Field<&VehicleDriver::OnDriverExitEvent>()
        .Field<&VehicleDriver::vehicleController>()
        .Field<&VehicleDriver::transportingVehicleController>()
        .Field<&VehicleDriver::driverSeat>()
        .Field<&VehicleDriver::indicatorHintParent>()
        .Field<&VehicleDriver::getInHint>()
        .Field<&VehicleDriver::rigid>()
        .Field<&VehicleDriver::cameraParameters>()
        .Field<&VehicleDriver::vehicleStats>()
        .Method("ResetDrag", &VehicleDriver::ResetDrag)
        .Method("EnableKinematic", &VehicleDriver::EnableKinematic)
        .Method("DisableKinematic", &VehicleDriver::DisableKinematic)
        .Method("SetStartingPosition", &VehicleDriver::SetStartingPosition)
        .Method("IncreaseDrag", &VehicleDriver::IncreaseDrag);
}

void VehicleDriver::OnCreate() {
    if (!vehicleStats) vehicleStats = Find<VehicleStats>();
    if (!rigid) rigid = Find<Body>();
}

void VehicleDriver::OnStart() {
    if (!vehicleController) vehicleController = Find<VehicleController>();
    if (!isDriverInside()) CallLater("EnableKinematic", 2);
    StartRoutine(Begin(*this));
}

/// Stores the machine's starting position twice: at once, and again after it has settled on its wheels.
Routine VehicleDriver::Begin(VehicleDriver& driver) {
    driver.StoreStartingPose();
    co_yield Seconds(2);
    driver.StoreStartingPose();
}

void VehicleDriver::StoreStartingPose() {
    vehicleStartingPosition = Owner().Position();
    vehicleStartingRotation = Owner().Rotation();
}

void VehicleDriver::OnFrame() {
    // The driver isn't made a child of the machine, or he would be destroyed together with it.
    auto driver = playerDriver();
    if (driver && driverSeat) PutAt(driver->Owner(), *driverSeat);
    if (!vehicleController) return;
    if (GameState::IsGamePaused || !driver) {
        vehicleController->input = {};
        if (GameState::IsGamePaused && rigid) rigid->Sleep();
        return;
    }
    ReadControls();
}

void VehicleDriver::ReadControls() {
    auto wheel = GameInput::Ins->Get();
    auto isCovered = wheel && wheel->isSteeringWheelCovered;
    auto isDown = [&](Key key, Key other) {
        return !isCovered && (DesktopInput::IsDown(key) || DesktopInput::IsDown(other));
    };
    auto isHeld = wheel && wheel->isSteeringWheelHold;
    auto& controls = vehicleController->input;
    controls.throttle = isDown(Key::W, Key::Up) || (isHeld && wheel->gear == 1);
    controls.brakes = isDown(Key::S, Key::Down) || (isHeld && wheel->gear == -1);
    controls.steering = isDown(Key::A, Key::Left) ? -1 : isDown(Key::D, Key::Right) ? 1 : 0;
    if (controls.steering == 0 && wheel) controls.steering = wheel->steerValue;
}

float VehicleDriver::CurrentSpeed() const {
    if (!rigid) return 0;
    auto velocity = rigid->Velocity();
    auto kmh = velocity.Length() * 3.6f;
    return Dot(velocity, Owner().Rotation() * Vector3{0, 0, 1}) < 0 ? -kmh : kmh;
}

Player* VehicleDriver::playerDriver() const {
    auto last = lastDriver.Get();
    return last && last->_myVehicleDriver() == this ? last->player() : nullptr;
}

void VehicleDriver::DriverEnter(PlayerInteraction& driver) {
    if (driver._myVehicleDriver() != this) return driver.GetInVehicle(this);
    DisableKinematic();
    CancelCalls("EnableKinematic");
    lastDriver = &driver;
    auto player = driver.player();
    if (driverSeat) PutAt(driver.Owner(), *driverSeat);
    if (auto controller = driver.Find<ThirdPersonController>()) controller->BlockPlayer(true, false);
    if (player && player->hintArrow) player->hintArrow->SetVehicleView(indicatorHintParent);
    FitToSeat(driver.Owner(), driverSeat, Owner());
    if (driver._anim) driver._anim->Play("EnterVehicle0");
    if (vehicleStats) vehicleStats->ShowUsageIcons(false);
    OnDriverEnterEvent.Run();
}

void VehicleDriver::DriverExit(PlayerInteraction& driver) {
    if (driver._myVehicleDriver() == this) driver.StepOutAtOnce();
}

void VehicleDriver::NoteGone(PlayerInteraction& driver) {
    auto player = driver.player();
    if (player && player->hintArrow) player->hintArrow->SetPlayerView();
    if (vehicleStats) vehicleStats->ShowUsageIcons(true);
    CancelCalls("EnableKinematic");
    CallLater("EnableKinematic", 3);
    OnDriverExitEvent.Run();
}

void VehicleDriver::PutBack() {
    Owner().SetPosition(vehicleStartingPosition);
    Owner().SetRotation(vehicleStartingRotation);
    if (!rigid) rigid = Find<Body>();
    if (!rigid) return;
    rigid->SetVelocity({});
    rigid->SetTurning({});
}

void VehicleDriver::SetStartingPosition() {
    PutBack();
    StartRoutine(PutBackAgain(*this));
}

Routine VehicleDriver::PutBackAgain(VehicleDriver& driver) {
    co_yield Seconds(1);
    driver.PutBack();
}

void VehicleDriver::IncreaseDrag(float dragAmount, float duration) {
    if (rigid) rigid->drag = rigid->turnDrag = dragAmount;
    CancelCalls("ResetDrag");
    CallLater("ResetDrag", duration);
}

void VehicleDriver::ResetDrag() {
    if (!rigid) return;
    rigid->drag = 0;
    rigid->turnDrag = 0.05f;
}

void VehicleDriver::EnableKinematic() {
    if (!rigid) return;
    rigid->SetVelocity({});
    rigid->SetTurning({});
    rigid->SetKinematic(true);
}

void VehicleDriver::DisableKinematic() {
    if (rigid) rigid->SetKinematic(false);
}

void RegisterVehicleDriver(TypeRegistry& types) {
    types.Add<CameraParameters>("Game.CameraParameters");
    AddComponent<VehicleDriver>(types, "Game.VehicleDriver");
}

}  // namespace Game
