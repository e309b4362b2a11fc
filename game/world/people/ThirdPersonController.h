#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/physics/Walker.h"
#include "platform/scene/Layers.h"

namespace platform {
class Animator;
}

namespace Game {

class FollowTransform;
class Health;
class PlayerInputState;
class PlayerInteraction;

/// Moves the player on foot by the joystick. Pushed forward, it lets him run; pushed to the side, it turns
/// him, or lets him step sideways while he aims.
class ThirdPersonController : public Component, public TouchListener, public WalkerListener {
public:
    static void Describe(TypeBuilder<ThirdPersonController>& type);

    float SprintSpeed = 5.335f;  ///< m/s
    float SpeedChangeRate = 10;
    float Sensitivity = 1;
    float JumpHeight = 1.2f;
    float Gravity = -15;
    float JumpTimeout = 0.5f, FallTimeout = 0.15f;  ///< seconds
    bool Grounded = true;
    float GroundedOffset = -0.14f, GroundedRadius = 0.28f;
    LayerMask GroundLayers = Layers::All;
    Ref<FollowTransform> CameraTarget;
    float TopClamp = 70, BottomClamp = -30;
    float CameraAngleOverride = 0;
    bool LockCameraPosition = false;
    Ref<SceneObject> ragdollMainRigidbody;
    /// Degrees. The yaw is relative to the player's body, but while he aims, it is relative to the world.
    float _cameraTargetYaw = 0, _cameraTargetPitch = 0;
    float _animationBlend = 0;
    float _verticalVelocity = 0, _terminalVelocity = 53;
    float _jumpTimeoutDelta = 0, _fallTimeoutDelta = 0;
    WeakRef<Animator> _animator;
    WeakRef<Walker> _controller;
    WeakRef<PlayerInteraction> playerInteraction;
    WeakRef<PlayerInputState> _input;
    WeakRef<SceneObject> _mainCamera;
    bool _rotateOnMove = true;
    bool _blockMovement = false, _blockCamera = false;
    float moveForwardThreshold = 0.3f;
    float stopMovingAngleThreshold = 10, slowerMovingAngleThreshold = 70, slowerRotatingAngleThreshold = 10;
    /// Factor for his walking speed while he aims; rises from 0 to 1 after he has begun to aim.
    float aimingMoveSpeed = 1;
    Vector3 vec;            ///< metres to move him by in the next physics step
    bool isAiming = false;  ///< if true, _cameraTargetYaw is relative to the world, else to the player
    /// True after aiming and after a fall, until his body has turned to where the camera looks, or he walks.
    bool facesView = false;

    void BlockPlayer(bool blockMovement, bool blockCamera);
    void CameraRotation();
    void FollowAim();
    /// Turns the view, but not the player, to where `view` faces.
    void LookAlong(const Quaternion& view);
    /// Keeps the direction of the view after the player's body was turned by `degrees`. As soon as he stands,
    /// his body turns to where the camera looks.
    void KeepView(float degrees);
    void ClearCameraRotation() { _cameraTargetYaw = _cameraTargetPitch = 0; }
    void SetSensitivity(float value) { Sensitivity = value; }
    void SetRotateOnMove(bool value) { _rotateOnMove = value; }

    void OnCreate() override;
    void OnEnable() override;
    void OnStep() override;
    void OnFrame() override;
    void OnHit(const Hit& hit) override;
    void OnBump(const Bump& bump) override;

private:
    void Walk();
    void Fall(float seconds);
    void FindGround();
    bool IsWading() const;
    bool IsBankAhead(const Vector3& flat) const;
    bool IsOutsideRailing() const;
    void MoveBy(const Vector3& flat, float seconds);
    void Move(float seconds);
    void Strafe(Vector2 wanted, float seconds);
    float TargetSpeed(Vector2 wanted) const;
    void Turn(Vector2 wanted, float seconds);
    void TurnBy(float degrees);
    void TurnView(Vector2 degrees);
    void FollowMouse(Vector2 moved);
    void PassThrough(Collider& other);

    WeakRef<Health> health;
    Vector3 obstacle;  ///< horizontal direction from the player to what blocks him, or zero
    bool isClimbing = false;
    /// How much of the wanted movement he really makes, smoothed: 1 when nothing blocks him, 0 at a wall.
    float progress = 1;
};

}  // namespace Game
