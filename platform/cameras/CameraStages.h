#pragma once

#include <optional>

#include "platform/cameras/CameraStage.h"
#include "platform/scene/Layers.h"

namespace platform {

class Collider;
struct RayHit;

/// Keeps the camera at an offset from the target. It doesn't turn the camera.
class FollowStage : public CameraStage {
public:
    static void Describe(TypeBuilder<FollowStage>& type);

    Vector3 offset{0, 3, -6};
    bool turnsAlong = true;  ///< the offset turns with the target about the vertical axis
    float delay = 0.2f;      ///< seconds by which the camera lags behind the target

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { place.Forget(); }

private:
    DelayedPlace place;
};

/// Puts the camera on a circle around the target. To move the camera along the circle, change `angle`. To
/// make it look at the target, add a LookAtStage.
class OrbitStage : public CameraStage {
public:
    static void Describe(TypeBuilder<OrbitStage>& type);

    /// Degrees clockwise, seen from above. With 0 the camera is in the direction of -z from the target,
    /// whichever way the target faces.
    float angle = 0;
    float distance = 6, height = 2;  ///< metres from the target, horizontally and upwards

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
};

/// Looks over the target's shoulder, along the target's forward axis.
class ThirdPersonStage : public CameraStage {
public:
    static void Describe(TypeBuilder<ThirdPersonStage>& type);

    Vector3 shoulder;    ///< metres from the target; the camera is straight behind this point
    float distance = 4;  ///< metres behind the shoulder
    float tilt = 0;      ///< degrees by which the camera looks up from the target's forward axis
    float delay = 0;     ///< seconds by which the camera lags behind the target

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { place.Forget(); }

private:
    DelayedPlace place;
};

/// Turns the camera towards the rig's `lookAt` object, or its target if there is none.
class LookAtStage : public CameraStage {
public:
    static void Describe(TypeBuilder<LookAtStage>& type);

    Vector3 offset;   ///< added to the object's position, in metres along the axes of the world
    float delay = 0;  ///< seconds by which the camera's turn lags behind the object

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { place.Forget(); }

private:
    DelayedPlace place;
};

/// Base class of stages that keep the camera out of walls, roofs and other static obstacles. Slim obstacles
/// such as trunks and lamps are ignored.
class ObstacleStage : public CameraStage {
public:
    static void Describe(TypeBuilder<ObstacleStage>& type);

    LayerMask layers = Layers::All;  ///< static obstacles in other layers are ignored
    /// Layers of vehicles. Vehicles that stand still are obstacles, too. All other moving objects are
    /// ignored.
    LayerMask parked = 0;
    float radius = 0.25f;  ///< metres of room that the camera needs to each side
    float delay = 0.5f;    ///< seconds, for moving back when the obstacle is gone

protected:
    static Vector3 TurnedBy(const Vector3& way, float degrees);
    bool IsObstacle(const Collider& collider) const;
    std::optional<RayHit> Meet(const Vector3& from, const Vector3& way, float ballRadius) const;
    float FreeWay(const Vector3& from, const Vector3& way) const;
};

/// Keeps the target in sight. If something is in the way, the camera comes closer at once, and moves back
/// slowly.
class KeepClearStage : public ObstacleStage {
public:
    static void Describe(TypeBuilder<KeepClearStage>& type);

    float height = 1.5f;  ///< metres above the target's position; this point stays in sight

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { missing = 0; }

private:
    float missing = 0;  ///< metres by which the camera is closer to the target than wanted
};

/// Keeps the camera behind a person. It never turns the view aside: the player alone decides in which
/// direction he looks. Where a wall leaves little room behind the person, the camera comes closer and looks
/// over his head. It begins to do so before the wall is in the way, so that the picture doesn't jump.
class StayBehindStage : public ObstacleStage {
public:
    static void Describe(TypeBuilder<StayBehindStage>&) {}

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { isCut = true; }

private:
    /// Metres behind the person.
    struct Room {
        float free;    ///< up to the first obstacle
        float wanted;  ///< that the camera should use, at most `free`
    };
    float FreeLines(const Vector3& from, const Vector3& way) const;
    float FreeBehind(const Vector3& from, const Vector3& way) const;
    Room FindRoom(const Vector3& from, const Vector3& way) const;
    float WantedRise(const Vector3& person, const Vector3& way, const Room& room) const;

    float beside = 0;   ///< metres between the camera and the person's middle, to his right
    float risen = 0;    ///< 0: the camera is in its wanted place; 1: it looks over the person's head
    float missing = 0;  ///< metres by which the camera is closer to the person than wanted
    float lowered = 0;  ///< degrees by which the camera looks down more steeply than wanted
    bool isCut = true;  ///< set by Cut(): the next view must not depend on earlier ones
};

/// Limits how steeply the camera looks up and down.
class PitchLockStage : public CameraStage {
public:
    static void Describe(TypeBuilder<PitchLockStage>& type);

    float lowest = -70, highest = 70;  ///< limits in degrees: negative is up, positive is down

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
};

}  // namespace platform
