#include "game/world/people/ThirdPersonController.h"

#include <algorithm>

#include "game/base/Smoothing.h"
#include "game/world/city/City.h"
#include "game/world/controls/GameInput.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/FollowTransform.h"
#include "game/world/people/Health.h"
#include "game/world/people/PlayerInputState.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "platform/animation/Animator.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"

namespace Game {
namespace {

constexpr Vector2 Left{-1, 0}, Right{1, 0}, Ahead{0, 1}, Back{0, -1};
constexpr float Shallow = 0.2f;  // metres; in deeper water the player wades

/// Adds or subtracts one full turn if the angle is beyond 360 degrees.
float Wrapped(float degrees) {
    if (degrees < -360) degrees += 360;
    if (degrees > 360) degrees -= 360;
    return degrees;
}

}  // namespace

void ThirdPersonController::Describe(TypeBuilder<ThirdPersonController>& type) {
    using T = ThirdPersonController;
    type.Field<&T::SprintSpeed>()
        .Field<&T::SpeedChangeRate>()
        .Field<&T::Sensitivity>()
        .Field<&T::JumpHeight>()
        .Field<&T::Gravity>()
        .Field<&T::JumpTimeout>()
        .Field<&T::FallTimeout>()
        .Field<&T::GroundedOffset>()
        .Field<&T::GroundedRadius>()
        .Field<&T::GroundLayers>()
        .Field<&T::CameraTarget>()
        .Field<&T::TopClamp>()
        .Field<&T::BottomClamp>()
        .Field<&T::CameraAngleOverride>()
        .Field<&T::ragdollMainRigidbody>()
        .Field<&T::moveForwardThreshold>()
        .Field<&T::stopMovingAngleThreshold>()
        .Field<&T::slowerMovingAngleThreshold>()
        .Field<&T::slowerRotatingAngleThreshold>()
        .Method("ClearCameraRotation", &T::ClearCameraRotation)
        .Method("SetSensitivity", &T::SetSensitivity)
        .Method("SetRotateOnMove", &T::SetRotateOnMove)
        .Method("BlockPlayer", &ThirdPersonController::BlockPlayer);
}

void ThirdPersonController::OnCreate() {
    playerInteraction = Find<PlayerInteraction>();
    _controller = Find<Walker>();
    _animator = Find<Animator>();
    health = Find<Health>();
}

/// This component is off while the player lies on the ground. Ignores how the mouse moved in the meantime, or
/// the view would jump.
void ThirdPersonController::OnEnable() {
    if (auto input = GameInput::Ins->Get()) input->lookMoved = {};
}

void ThirdPersonController::BlockPlayer(bool blockMovement, bool blockCamera) {
    _blockMovement = blockMovement;
    _blockCamera = blockCamera;
}

void ThirdPersonController::OnFrame() {
    FollowAim();
    Walk();
    if (!_blockCamera)
        // Must run before FollowTransform reads the angles, or the view would lag by a frame.
        CameraRotation();
}

void ThirdPersonController::Walk() {
    if (_blockMovement) return;
    if (health && health->isDeath) {
        LockCameraPosition = true;
        return;
    }
    LockCameraPosition = PlayerInventoryModule::inWeaponWheel;
    auto seconds = World().Time().Delta();
    if (seconds <= 0) return;
    Fall(seconds);
    Move(seconds);
}

void ThirdPersonController::Fall(float seconds) {
    if (Grounded) {
        _fallTimeoutDelta = FallTimeout;
        _verticalVelocity = -2;
        if (_jumpTimeoutDelta >= 0) _jumpTimeoutDelta -= seconds;
        if (_animator) _animator->Set("FreeFall", 0);
    } else {
        _jumpTimeoutDelta = JumpTimeout;
        if (_fallTimeoutDelta >= 0) {
            _fallTimeoutDelta -= seconds;
        } else if (_animator) {
            _animator->Set("FreeFall", 1);
        }
        _verticalVelocity = std::max(_verticalVelocity + Gravity * seconds, -_terminalVelocity);
    }
}

/// Reacts when the player starts or stops aiming: the view stays the same, and his body turns to where the
/// camera looks. This is checked in each frame because no event reports every end of aiming: it can also end
/// by his death or by a results page.
void ThirdPersonController::FollowAim() {
    auto input = GameInput::Ins->Get();
    auto aims = input && input->aim && (!health || health->IsStanding());
    if (aims == isAiming) return;
    isAiming = aims;
    auto body = Owner().Rotation().ToEuler().y;
    if (isAiming) {
        _cameraTargetYaw += body;
    } else {
        _cameraTargetYaw = std::remainder(_cameraTargetYaw - body, 360.0f);
    }
    facesView = !isAiming;
    CameraRotation();
}

void ThirdPersonController::LookAlong(const Quaternion& view) {
    _cameraTargetYaw = std::remainder(view.ToEuler().y - Owner().Rotation().ToEuler().y, 360.0f);
    _cameraTargetPitch = 0;
    CameraRotation();
    // FollowTransform would turn the camera's target gradually.
    if (CameraTarget)
        CameraTarget->Owner().SetRotation(
            Quaternion::FromEuler({CameraTarget->rotationOffset.x, view.ToEuler().y, 0}));
}

void ThirdPersonController::KeepView(float degrees) {
    _cameraTargetYaw = std::remainder(_cameraTargetYaw - degrees, 360.0f);
    if (CameraTarget) CameraTarget->rotationOffset.y = _cameraTargetYaw;
    facesView = true;
}

/// Whether the player stands in water that is deeper than `Shallow`.
bool ThirdPersonController::IsWading() const {
    return Owner().Position().y < City::WaterAt(Owner().Position()) - Shallow;
}

/// Whether there is ground to stand on in the direction `flat`, for example a quay behind its railing, or the
/// shore of a pond.
bool ThirdPersonController::IsBankAhead(const Vector3& flat) const {
    // In metres. A ball of the radius `Foot` is dropped at the distance `Ahead` in front of the player, from
    // `Highest` to `Lowest` above his feet. He can stand where it lands if that is above the water, or higher
    // than his feet by `Least`.
    constexpr float Ahead = 1, Highest = 3.6f, Lowest = -1.5f, Foot = 0.15f, Least = 0.05f;
    auto above = Owner().Position() + Normalized(flat) * Ahead + Vector3{0, Highest, 0};
    auto& physics = Physics::Current();
    if (!physics.Within(above, 0, GroundLayers).empty()) return false;  // too high, for example a house
    auto bank = physics.CastBall({above, {0, -1, 0}, Highest - Lowest}, Foot, GroundLayers);
    if (!bank || bank->normal.y < 0.7f) return false;
    constexpr float Head = 1.5f;  // metres above his feet
    auto rise = bank->point.y - Owner().Position().y;
    auto head = Owner().Position() + Vector3{0, Head, 0};
    if (rise > 0 && physics.Cast({head, {0, 1, 0}, rise}, GroundLayers)) return false;  // below a bridge
    return bank->point.y > std::min(Owner().Position().y + Least, City::WaterAt(bank->point));
}

/// Whether the player stands on a narrow ledge between water and a railing that has land behind it. Anything
/// that is no higher than a railing counts as one.
bool ThirdPersonController::IsOutsideRailing() const {
    // In metres. `Radius` is that of the player's body, and `Knee` a height above his feet.
    constexpr float Railing = 1.3f, Radius = 0.28f, Knee = 0.5f, Ahead = 1;
    constexpr Vector3 Down{0, -1, 0};
    auto& physics = Physics::Current();
    auto knee = Owner().Position() + Vector3{0, Knee, 0};
    auto behind = knee - obstacle * Radius;
    auto toWater = knee.y - City::WaterAt(behind) + Shallow;
    if (physics.Cast({behind, Down, toWater}, GroundLayers)) return false;
    auto isOther = [&](const Collider& collider) { return !collider.Owner().IsBelow(Owner()); };
    auto ledge = physics.CastBall({knee, Down, Knee}, Radius, GroundLayers, Movers::Count, isOther);
    if (!ledge) return false;
    Vector3 above{knee.x, ledge->point.y + Railing + Radius, knee.z};
    return !physics.CastBall({above, obstacle, Ahead}, Radius, GroundLayers, Movers::Count, isOther) &&
           IsBankAhead(obstacle);
}

/// Moves the player by `flat`, in metres, and lets him fall. On the ground he is pressed down, so that he
/// stays on slopes and stairs. He climbs out of water, because no stairs lead out of it, and over a railing
/// that separates him from the land.
void ThirdPersonController::MoveBy(const Vector3& flat, float seconds) {
    if (!_controller || !_controller->IsActive()) return;
    constexpr float Climbing = 2.5f;  // speed upwards, in m/s
    isClimbing = obstacle != Vector3() && flat != Vector3() &&
                 (isClimbing || IsWading() || IsOutsideRailing()) &&
                 (IsBankAhead(flat) || IsBankAhead(obstacle));
    if (isClimbing) _verticalVelocity = 0;
    auto down = isClimbing ? Climbing : Grounded ? Gravity : _verticalVelocity;
    auto before = Owner().Position();
    _controller->Move(flat + Vector3{0, down * seconds, 0});
    FindGround();

    // Slow down the animation when a wall stops him, or he would run on the spot.
    auto moved = Owner().Position() - before;
    auto length = flat.Length();
    auto wanted = length > 1e-4f ? Share(Dot(moved, flat) / (length * length)) : 1;
    // Blocked means that he gets less than this share of the wanted way, also while he slides along a wall.
    auto isBlocked = wanted < (isClimbing ? 0.97f : 0.9f);
    auto missing = flat - moved;
    obstacle = isBlocked ? Normalized({missing.x, 0, missing.z}) : Vector3();
    progress = Mix(progress, wanted, SpeedChangeRate * seconds);
    if (_animator) _animator->Set("Speed", _animationBlend * progress);
}

void ThirdPersonController::FindGround() {
    Grounded = _controller->IsGrounded();
    // The player counts as standing on the ground during a short fall, such as the step down from a kerb.
    if (!Grounded && _verticalVelocity > Gravity * FallTimeout) {
        auto place = Owner().Position() - Vector3{0, GroundedOffset, 0};
        for (auto near : Physics::Current().Within(place, GroundedRadius, GroundLayers))
            Grounded |= !near->Owner().IsBelow(Owner());
    }
    if (_animator) _animator->Set("Grounded", Grounded);
}

void ThirdPersonController::Move(float seconds) {
    auto input = GameInput::Ins->Get();
    if (playerInteraction && playerInteraction->isPuttingHandcuff) {  // stop the animation of running
        _animationBlend = 0;
        if (_animator) _animator->Set("Speed", 0);
        return;
    }
    auto wanted = input ? input->moveDirection : Vector2();
    aimingMoveSpeed = Mix(aimingMoveSpeed, isAiming ? 1 : 0, seconds);
    auto isMoving = wanted.Length() > 1e-5f;
    if (isAiming) return Strafe(wanted, seconds);

    constexpr float Recentring = 10;
    auto target = TargetSpeed(wanted);
    // The angle from -180 to 180 degrees, so that he turns the shorter way.
    auto yaw = std::remainder(_cameraTargetYaw, 360.0f);
    facesView = facesView && !isMoving && std::abs(yaw) > 1;
    // His body doesn't turn while he gets up. While he strikes it does, so that the blow goes where he looks.
    auto getsUp = _animator && _animator->State().starts_with("standingup");
    auto recentring = isMoving || (facesView && !getsUp) ? seconds * Recentring : 0;
    _cameraTargetYaw = Mix(yaw, 0, recentring);
    // Turn his body to where the camera looks. The view stays the same.
    if (recentring > 0) TurnBy(yaw - _cameraTargetYaw);
    _cameraTargetPitch = Mix(_cameraTargetPitch, 0, recentring);

    auto speed = target;
    for (auto side : {Left, Right}) {
        auto angle = AngleBetween(wanted, side);
        if (angle < slowerMovingAngleThreshold) speed = target * Share(angle / slowerMovingAngleThreshold);
    }
    constexpr float InWater = 0.6f;
    if (IsWading()) speed *= InWater;
    // The further he still has to turn, the more slowly he walks.
    speed *= std::max(std::cos(_cameraTargetYaw * DegreesToRadians), 0.0f);
    _animationBlend = Mix(_animationBlend, speed, seconds * SpeedChangeRate);
    Turn(wanted, seconds);
    // Move at the animation's speed, or his feet would slide.
    MoveBy(Owner().Rotation() * Vector3{0, 0, _animationBlend * seconds}, seconds);
    if (_animator) _animator->Set("MotionSpeed", 1);
}

void ThirdPersonController::Strafe(Vector2 wanted, float seconds) {
    constexpr float Aside = 0.7f, Slower = 0.4f;
    auto forward = Owner().Rotation() * Vector3{0, 0, 1};
    forward.y = 0;
    auto way = Owner().Rotation() * Vector3{1, 0, 0} * (wanted.x * Aside) + Normalized(forward) * wanted.y;
    auto speed = SprintSpeed * Slower * aimingMoveSpeed;
    auto steps = wanted.y < 0 ? -way.Length() : way.Length();
    _animationBlend = Mix(_animationBlend, steps * speed, seconds * SpeedChangeRate);
    MoveBy(way * (speed * seconds), seconds);
}

float ThirdPersonController::TargetSpeed(Vector2 wanted) const {
    constexpr float Full = 0.8f, Backwards = 3;
    auto toSide = std::min(AngleBetween(wanted, Left), AngleBetween(wanted, Right));
    auto stops = wanted.y < 0 ? 2 * stopMovingAngleThreshold : stopMovingAngleThreshold;
    if (std::abs(wanted.y) < moveForwardThreshold || toSide < stops) return 0;
    if (wanted.y < 0) return -Backwards * std::min(-wanted.y, 1.0f);
    return wanted.y > Full ? SprintSpeed : SprintSpeed * wanted.y;
}

void ThirdPersonController::Turn(Vector2 wanted, float seconds) {
    // `Speed` is in degrees per second. It is multiplied by `Backwards` while he walks backwards.
    constexpr float Speed = 2 / DegreesToRadians, Backwards = 0.8f;
    auto factor = 1.0f;
    for (auto way : {Ahead, Back}) {
        auto angle = AngleBetween(wanted, way);
        if (angle < slowerRotatingAngleThreshold)
            factor = -0.05f + 1.05f * Share(angle / slowerRotatingAngleThreshold);
    }
    if (wanted.x == 0) return;
    TurnBy(wanted.x * Speed * seconds * (wanted.y < 0 ? Backwards : 1) * factor);
}

void ThirdPersonController::TurnBy(float degrees) {
    Owner().SetRotation(Quaternion::FromEuler({0, Owner().Rotation().ToEuler().y + degrees, 0}));
}

/// Turns the view when the player drags it by mouse or touch: `degrees.x` to the right, `degrees.y` down.
void ThirdPersonController::TurnView(Vector2 degrees) {
    _cameraTargetPitch += degrees.y;
    _cameraTargetYaw += degrees.x;
}

/// Turns the view after the mouse has moved by `moved`, measured in heights of the screen. The view turns
/// less while the player aims.
void ThirdPersonController::FollowMouse(Vector2 moved) {
    constexpr float Looking = 180, Aiming = 110;  // degrees per height of the screen
    if (!LockCameraPosition && moved != Vector2()) TurnView(moved * (isAiming ? Aiming : Looking));
}

void ThirdPersonController::CameraRotation() {
    auto input = GameInput::Ins->Get();
    auto moved = input ? std::exchange(input->lookMoved, {}) : Vector2();
    if (playerInteraction && playerInteraction->inVehicle()) return;
    constexpr float Least = 0.1f, Quicker = 1.5f;
    if (input && input->lookDirection.Length() >= Least && !LockCameraPosition) {
        auto by = input->lookDirection * (World().Time().Delta() * Sensitivity);
        TurnView({by.x * Quicker, by.y});
    }
    FollowMouse(moved);
    _cameraTargetYaw = Wrapped(_cameraTargetYaw);
    _cameraTargetPitch = isAiming ? std::clamp(Wrapped(_cameraTargetPitch), -90.0f, 90.0f)
                                  : std::clamp(Wrapped(_cameraTargetPitch), -25.0f, 30.0f);
    if (CameraTarget)
        CameraTarget->rotationOffset = {_cameraTargetPitch + CameraAngleOverride, _cameraTargetYaw, 0};
}

void ThirdPersonController::OnStep() {
    if (vec == Vector3()) return;
    Owner().SetPosition(Owner().Position() + std::exchange(vec, {}));
}

void ThirdPersonController::OnHit(const Hit& hit) { PassThrough(*hit.other); }
void ThirdPersonController::OnBump(const Bump& bump) { PassThrough(bump.other); }

/// Whether the object is a loose stone of a demolished house. The player passes through these. Otherwise the
/// stones could shut him in when he gets out of his machine.
static bool IsRubble(const SceneObject& object) {
    constexpr int Demolition = 14;
    auto body = object.Layer() == Demolition ? object.Find<Body>() : nullptr;
    return body && !body->IsKinematic();
}

void ThirdPersonController::PassThrough(Collider& other) {
    constexpr int Passing = 1, People = 6;
    auto& object = other.Owner();
    auto passes = object.Layer() == Passing || (object.Layer() == People && object.Tag() == "Player") ||
                  IsRubble(object);
    if (passes && _controller) Physics::Current().Ignore(*_controller, other);
}

void RegisterThirdPersonController(TypeRegistry& types) {
    AddComponent<ThirdPersonController>(types, "Game.ThirdPersonController");
}

}  // namespace Game
