#include "game/world/controls/CameraFollow.h"

#include <algorithm>
#include <utility>

#include "game/base/Smoothing.h"
#include "game/world/controls/GameInput.h"
#include "game/world/vehicles/CameraParameters.h"
#include "game/world/vehicles/CarController.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/scene/World.h"

namespace Game {

void CameraFollow::Describe(TypeBuilder<CameraFollow>& type) {
    type.Field<&CameraFollow::distance>()
        .Field<&CameraFollow::height>()
        .Field<&CameraFollow::rotationDamping>()
        .Field<&CameraFollow::heightDamping>()
        .Field<&CameraFollow::defaultFOV>()
        .Field<&CameraFollow::cameraMultiplier>()
        .Method("ForceMinHeight", &CameraFollow::ForceMinHeight)
        .Method("SetTarget",
                [](CameraFollow& camera, const Ref<SceneObject>& target) { camera.SetTarget(target); })
        .Method("SetTemporaryLookAt", [](CameraFollow& camera, const Ref<SceneObject>& target,
                                         float duration) { camera.SetTemporaryLookAt(target, duration); });
}

void CameraFollow::OnCreate() {
    // Metres from the car's middle. If a wall leaves the camera less room than this, the camera moves around
    // the car to find more. The car itself takes up the first two metres.
    constexpr float Enough = 4.5f;
    Ins = this;
    camera = Find<Camera>();
    room.layers = LayerMask(1) << Layers::Default;
    room.enough = Enough;
}

void CameraFollow::SetTarget(const CameraParameters& parameters) {
    car = parameters.cameraFollowTarget;
    carRigidbody = parameters.vehicleRigidbody;
    distance = parameters.distance;
    height = parameters.height;
    if (car) SetTarget(car.Get());
    swingsRound = parameters.swingsRound;
}

void CameraFollow::SetTarget(SceneObject* target) {
    car = target;
    swingsRound = true;
    carController = target ? target->FindUpward<CarController>() : nullptr;
    carRigidbody = target ? target->FindUpward<Body>() : nullptr;
    if (!carController) return;
    distance = carController->Cameradistance * cameraMultiplier;
    height = carController->Cameraheight * cameraMultiplier;
    rotationDamping = carController->CamerarotationDamping;
    heightDamping = carController->CameraheightDamping;
    defaultFOV = carController->CameradefaultFOV * cameraMultiplier;
}

void CameraFollow::ForceMinHeight(float duration, float minHeight) {
    forceMinHeight = minHeight;
    forceMinHeightDuration = duration;
}

void CameraFollow::SetTemporaryLookAt(SceneObject* target, float duration) {
    temporaryLookAtTarget = target;
    temporaryLookTargetDuration = duration;
}

/// Runs once per frame, not per physics step, because the displayed positions of bodies are smooth only then.
void CameraFollow::OnLateFrame() {
    auto seconds = World().Time().Delta();
    if (camera && !camera->IsActive()) return Rest();
    if (!car || seconds <= 0) return;
    *forceMinHeightDuration -= seconds;
    if (forceMinHeightDuration <= 0) forceMinHeight = 0, forceMinHeightDuration = 0;
    Place(seconds);
    Look(seconds);
    Widen(seconds);
    if (camera) sight.Keep(Owner().Position(), Seen(), carRigidbody.Get(), World().Time().Time());
}

/// Called while the camera is off. When the camera is switched on again, it starts from its place at that
/// moment.
void CameraFollow::Rest() {
    if (!wanted) return;
    sight.End();
    room.Cut();
    wanted.reset();
    aside = behind = catchingUp = {};
}

/// The point of the car that must stay visible.
Vector3 CameraFollow::Seen() const {
    constexpr float Middle = 1;  // metres above the car's origin
    return car->Position() + Vector3{0, Middle, 0};
}

/// When walls make the camera change its place suddenly, it glides there instead of jumping. But while it
/// swings round the car, a wall stops it at once.
Vector3 CameraFollow::Glide(const Vector3& place, float seconds) {
    // The camera glides if walls would move it faster than `Jump`, in m/s. It takes about `Length` seconds.
    constexpr float Jump = 8, Length = 0.5f;
    auto before = std::exchange(aside, place - *wanted);
    auto way = before - aside;
    if (turned > 0) {
        behind = catchingUp = {};
    } else if (way.Length() > Jump * seconds) {
        behind = behind + way;
    }
    behind = Smooth(behind, {}, catchingUp, Length, seconds);
    return place + behind;
}

/// Puts the camera behind the car, or elsewhere around it if walls or awnings are in the way. While the car
/// drives forward, the camera stays behind it, and what hides the car only fades. The camera moves away if
/// the car stays hidden for longer than `Patience`.
void CameraFollow::Place(float seconds) {
    // Above the speed `DrivesOn`, in m/s, the car counts as driving forward. `Patience` is in seconds.
    constexpr float DrivesOn = 2, Patience = 1;
    if (!wanted) wanted = Owner().Position(), yaw = Owner().Rotation().ToEuler().y;
    yaw = MixAngle(yaw, rotationVector.y, rotationDamping * seconds);
    auto above = car->Position().y + std::max<float>(forceMinHeight, height);
    auto level = Mix(wanted->y, above, heightDamping * seconds);
    wanted = car->Position() + Quaternion::FromEuler({0, yaw, 0}) * Vector3{0, 0, -distance};
    wanted->y = level;
    auto ahead = carRigidbody ? (car->Rotation().Inverse() * carRigidbody->Velocity()).z : 0;
    room.patience = ahead > DrivesOn && turned == 0 ? Patience : 0;
    Owner().SetPosition(Glide(room.FindPlace(Seen(), *wanted, seconds), seconds));

    turned = SwingRound(ahead, seconds);
    rotationVector.y = car->Rotation().ToEuler().y + turned;
}

/// Turns the camera to the car's front while the player drives backwards for long. If he only backs out of a
/// corner, the camera stays behind the car. As soon as he lets go of the gas, the camera swings back.
float CameraFollow::SwingRound(float speedAhead, float seconds) {
    constexpr float Reversing = -0.5f;  // m/s; below this speed the car counts as reversing
    constexpr float Manoeuvre = 4;      // seconds of reversing until the camera turns
    constexpr float Swing = 360;        // degrees per second that the camera turns
    auto input = GameInput::Ins->Get();
    if (!swingsRound || !input || !input->isSteeringWheelHold || input->gear >= 0) {
        reversing = 0;
        auto shown = std::abs(std::remainder(yaw - car->Rotation().ToEuler().y, 360.0f));
        return MoveTowards(std::min(turned, shown), 0, Swing * seconds);
    }
    if (speedAhead < Reversing) reversing += seconds;
    return MoveTowards(turned, reversing > Manoeuvre ? 180 : 0, Swing * seconds);
}

void CameraFollow::Look(float seconds) {
    // When a house behind the car pushes the camera close to the car, the camera looks further ahead.
    constexpr float Further = 0.35f;  // metres ahead of the car, for each metre that the camera is too close
    auto back = Owner().Position() - car->Position();
    auto missing = std::max(0.0f, (*wanted - car->Position()).Length() - back.Length());
    back.y = 0;
    auto seen = temporaryLookAtTarget ? temporaryLookAtTarget->Position()
                                      : car->Position() - Normalized(back) * (missing * Further);
    Owner().SetRotation(Quaternion::LookAlong(seen - Owner().Position()));
    if (!temporaryLookAtTarget) return;
    temporaryLookTargetDuration -= seconds;
    if (temporaryLookTargetDuration <= 0) temporaryLookAtTarget = nullptr;
}

void CameraFollow::Widen(float seconds) {
    // The field of view grows by up to `Most` degrees, which it reaches at the speed `AtSpeed`, in m/s.
    constexpr float Most = 30, AtSpeed = 30;
    constexpr float Length = 0.3f;  // seconds for the change, so that a crash doesn't jerk the picture
    if (!camera) return;
    auto speed = carRigidbody ? carRigidbody->Velocity().Length() : 0;
    auto target = defaultFOV + Most * std::min(speed / AtSpeed, 1.0f);
    camera->fieldOfView = Smooth(camera->fieldOfView, target, vec, Length, seconds);
}

void RegisterCameraFollow(TypeRegistry& types) { AddComponent<CameraFollow>(types, "Game.CameraFollow"); }

}  // namespace Game
