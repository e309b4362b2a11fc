#pragma once

#include <optional>

#include "game/base/Static.h"
#include "game/world/controls/ClearSight.h"
#include "game/world/controls/SwingClearStage.h"
#include "platform/core/Math.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
class Camera;
}  // namespace platform

namespace Game {

class CarController;
struct CameraParameters;

/// The camera that follows the player's vehicle. It stays behind the vehicle, and moves to its front when the
/// player reverses for more than two seconds. Its field of view widens with the speed, and when a wall brings
/// the camera close to the vehicle.
class CameraFollow : public Component {
public:
    static void Describe(TypeBuilder<CameraFollow>& type);

    static inline Static<WeakRef<CameraFollow>> Ins;
    static inline Static<float> forceMinHeight{0}, forceMinHeightDuration{0};

    WeakRef<SceneObject> car;
    float distance = 6.4f, height = 1.4f;
    float rotationDamping = 3, heightDamping = 10;
    float defaultFOV = 60;    ///< degrees
    bool swingsRound = true;  ///< whether the camera moves to the vehicle's front while it reverses for long
    Vector3 rotationVector;   ///< only y is used: the wanted yaw, in degrees
    WeakRef<Camera> camera;
    WeakRef<Body> carRigidbody;
    WeakRef<SceneObject> temporaryLookAtTarget;
    float temporaryLookTargetDuration = 0;
    WeakRef<CarController> carController;
    float cameraMultiplier = 1.2f;
    float vec = 0;

    void SetTarget(SceneObject* target);
    void SetTarget(const CameraParameters& parameters);
    static void ForceMinHeight(float duration, float minHeight);
    void SetTemporaryLookAt(SceneObject* target, float duration);
    /// Makes the camera jump to its place behind the vehicle, instead of moving there. Call this after
    /// putting the vehicle somewhere else.
    void Cut();

    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override { Rest(); }

private:
    Vector3 Seen() const;
    void Rest();
    void Place(float seconds);
    /// Returns by how many degrees the camera is turned from the car's back towards its front.
    float SwingRound(float speedAhead, float seconds);
    /// The share by which walls shorten the camera's distance to the car: 0 without walls, at most 1.
    float Closeness() const;
    void Look(float seconds);
    void Widen(float seconds);

    ClearSight sight;
    SwingClearStage room;
    /// Where the camera would be without walls. Empty while the camera is off: when it is switched on, it
    /// starts from where it stands.
    std::optional<Vector3> wanted;
    float yaw = 0;        ///< direction of the camera if no walls were in the way, in degrees
    float turned = 0;     ///< degrees that the camera has turned from the car's back to its front
    float reversing = 0;  ///< seconds that the car has rolled backwards since the player began to reverse
};

}  // namespace Game
