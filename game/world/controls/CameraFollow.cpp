#include "game/world/controls/CameraFollow.h"

#include <algorithm>

#include "game/base/Smoothing.h"
#include "game/world/controls/GameInput.h"
#include "game/world/vehicles/CameraParameters.h"
#include "game/world/vehicles/CarController.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"
#include "platform/physics/Collider.h"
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
    Ins = this;
    camera = Find<Camera>();
    room.layers = LayerMask(1) << Layers::Default;
    room.radius = 0.1f;
}

void CameraFollow::SetTarget(const CameraParameters& parameters) {
    car = parameters.cameraFollowTarget;
    carRigidbody = parameters.vehicleRigidbody;
    distance = parameters.distance;
    height = parameters.height;
    if (car) SetTarget(car.Get());
    swingsRound = parameters.swingsRound;
}

constexpr float SeenHeight = 1.5f;  // metres above the vehicle's origin, see CameraFollow::Seen()

/// Returns the height from which the camera sees over the vehicle's roof, in metres above the vehicle's
/// origin. A longer roof hides more of the street, so the camera has to be higher. Only colliders on the
/// vehicle's own object are measured, not riders or loads.
static float HeightOverRoof(const SceneObject& vehicle) {
    constexpr float PerMetre = 0.4f;
    constexpr float OverRider = 2.6f;  // metres; a scooter's rider is higher than the scooter
    auto top = 0.0f, length = 0.0f;
    for (auto part : vehicle.FindAll<Collider>()) {
        top = std::max(top, part->center.y + part->size.y / 2);
        length = std::max(length, part->size.z);
    }
    return std::max(top + length * PerMetre, OverRider);
}

void CameraFollow::SetTarget(SceneObject* target) {
    car = target;
    swingsRound = true;
    carController = target ? target->FindUpward<CarController>() : nullptr;
    carRigidbody = target ? target->FindUpward<Body>() : nullptr;
    if (target)
        room.closeHeight = HeightOverRoof(carRigidbody ? carRigidbody->Owner() : *target) - SeenHeight;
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

void CameraFollow::Cut() {
    if (!car || !wanted) return;
    yaw = rotationVector.y = car->Rotation().ToEuler().y;
    turned = reversing = 0;
    wanted->y = car->Position().y + height;
    room.Cut();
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
}

/// The point of the vehicle that must stay visible.
Vector3 CameraFollow::Seen() const {
    auto& vehicle = carRigidbody ? carRigidbody->Owner() : *car;
    return vehicle.Position() + Vector3{0, SeenHeight, 0};
}

/// Puts the camera behind the car. Near walls, the camera is closer, turned aside, or at another height.
void CameraFollow::Place(float seconds) {
    if (!wanted) wanted = Owner().Position(), yaw = Owner().Rotation().ToEuler().y;
    yaw = MixAngle(yaw, rotationVector.y, rotationDamping * seconds);
    auto above = car->Position().y + std::max<float>(forceMinHeight, height);
    auto level = Mix(wanted->y, above, heightDamping * seconds);
    wanted = car->Position() + Quaternion::FromEuler({0, yaw, 0}) * Vector3{0, 0, -distance};
    wanted->y = level;
    Owner().SetPosition(room.FindPlace(Seen(), *wanted, seconds));

    auto ahead = carRigidbody ? (car->Rotation().Inverse() * carRigidbody->Velocity()).z : 0;
    turned = SwingRound(ahead, seconds);
    rotationVector.y = car->Rotation().ToEuler().y + turned;
}

/// Turns the camera to the car's front while the player drives backwards for long. If he only backs out of a
/// corner, the camera stays behind the car. As soon as he lets go of the gas, the camera swings back.
float CameraFollow::SwingRound(float speedAhead, float seconds) {
    constexpr float Reversing = -0.5f;  // m/s; below this speed the car counts as reversing
    constexpr float Manoeuvre = 2.5f;   // seconds of reversing until the camera turns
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

float CameraFollow::Closeness() const {
    auto distanceOf = [&](const Vector3& place) { return (place - car->Position()).Length(); };
    return 1 - std::min(distanceOf(Owner().Position()) / std::max(distanceOf(*wanted), 0.1f), 1.0f);
}

void CameraFollow::Look(float seconds) {
    auto& seen = temporaryLookAtTarget ? *temporaryLookAtTarget : *car;
    auto look = Quaternion::LookAlong(seen.Position() - Owner().Position()).ToEuler();
    // The closer a house pushes the camera to the car, the further the camera looks over it.
    constexpr float MostOver = 24;  // degrees
    if (!temporaryLookAtTarget) look.x = std::remainder(look.x, 360.0f) - Closeness() * MostOver;
    Owner().SetRotation(Quaternion::FromEuler(look));
    if (!temporaryLookAtTarget) return;
    temporaryLookTargetDuration -= seconds;
    if (temporaryLookTargetDuration <= 0) temporaryLookAtTarget = nullptr;
}

void CameraFollow::Widen(float seconds) {
    // The field of view grows by up to `Most` degrees, which it reaches at the speed `AtSpeed`, in m/s. It
    // also grows when a wall brings the camera close to the vehicle. Otherwise, the picture would show little
    // more than the edge of the roof.
    constexpr float Most = 30, AtSpeed = 30;
    constexpr float Length = 0.3f;  // seconds for the change, so that a crash doesn't jerk the picture
    if (!camera) return;
    auto speed = carRigidbody ? carRigidbody->Velocity().Length() : 0;
    auto target = defaultFOV + Most * std::min(std::max(speed / AtSpeed, Closeness()), 1.0f);
    camera->fieldOfView = Smooth(camera->fieldOfView, target, vec, Length, seconds);
}

void RegisterCameraFollow(TypeRegistry& types) { AddComponent<CameraFollow>(types, "Game.CameraFollow"); }

}  // namespace Game
