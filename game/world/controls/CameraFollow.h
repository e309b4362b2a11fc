#pragma once

#include <optional>

#include "game/base/Static.h"
#include "game/world/controls/ClearSight.h"
#include "platform/cameras/CameraStages.h"
#include "platform/core/Math.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
class Camera;
}  // namespace platform

namespace Game {

class CarController;
struct CameraParameters;

/// Chases a vehicle: behind it, and before it while the player reverses for long. The faster, the more it
/// takes in.
class CameraFollow : public Component {
public:
    static void Describe(TypeBuilder<CameraFollow>& type);

    static inline Static<WeakRef<CameraFollow>> Ins;
    static inline Static<float> forceMinHeight{0}, forceMinHeightDuration{0};

    WeakRef<SceneObject> car;
    float distance = 6.4f, height = 1.4f;
    float rotationDamping = 3, heightDamping = 10;
    float defaultFOV = 60;  ///< degrees
    bool swingsRound = true;
    Vector3 rotationVector;  ///< y: the wanted yaw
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

    void OnCreate() override;
    void OnLateFrame() override;
    void OnDisable() override { Rest(); }

private:
    Vector3 Seen() const;
    void Rest();
    void Place(float seconds);
    float SwingRound(float speedAhead, float seconds);  ///< degrees from behind the car to its front
    Vector3 Glide(const Vector3& place, float seconds);
    void Look(float seconds);
    void Widen(float seconds);

    ClearSight sight;
    KeepClearStage room;
    std::optional<Vector3> wanted;  ///< where it would be without walls; none: where it was left
    Vector3 aside;                  ///< from there to where it was put
    Vector3 behind, catchingUp;     ///< metres that it is shown behind that, and m/s
    float yaw = 0;                  ///< degrees, likewise
    float turned = 0;               ///< degrees, towards the front while it reverses
    float reversing = 0;  ///< seconds that it has rolled backwards since the player began to reverse
};

}  // namespace Game
