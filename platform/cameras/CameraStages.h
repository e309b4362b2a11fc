#pragma once

#include <optional>
#include <utility>

#include "platform/cameras/CameraStage.h"
#include "platform/scene/Layers.h"

namespace platform {

struct RayHit;

/// Stays at an offset from the target.
class FollowStage : public CameraStage {
public:
    static void Describe(TypeBuilder<FollowStage>& type);

    Vector3 offset{0, 3, -6};
    bool turnsAlong = true;  ///< the offset turns with the target about the vertical axis
    float delay = 0.2f;      ///< seconds

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { place.Forget(); }

private:
    DelayedPlace place;
};

/// Circles around the target; whoever turns the angle moves it.
class OrbitStage : public CameraStage {
public:
    static void Describe(TypeBuilder<OrbitStage>& type);

    float angle = 0;  ///< degrees clockwise; 0 is behind the target, which looks along z
    float distance = 6, height = 2;

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
};

/// Looks over the shoulder of the target, along its forward axis.
class ThirdPersonStage : public CameraStage {
public:
    static void Describe(TypeBuilder<ThirdPersonStage>& type);

    Vector3 shoulder;    ///< in the target's space
    float distance = 4;  ///< behind that
    float tilt = 0;      ///< degrees that it looks further up than the target
    float delay = 0;     ///< seconds

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { place.Forget(); }

private:
    DelayedPlace place;
};

/// Faces what the rig looks at.
class LookAtStage : public CameraStage {
public:
    static void Describe(TypeBuilder<LookAtStage>& type);

    Vector3 offset;
    float delay = 0;  ///< seconds

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override { place.Forget(); }

private:
    DelayedPlace place;
};

/// Keeps the camera out of walls, roofs and whatever else stands still, and them out of the way to the
/// target: comes closer at once, and goes back slowly. Trunks and lamps don't move it. With enough room to
/// look for, it first turns up and aside around the target, at once before it would lose it.
class KeepClearStage : public CameraStage {
public:
    static void Describe(TypeBuilder<KeepClearStage>& type);

    LayerMask layers = Layers::All;
    LayerMask parked = 0;  ///< of bodies that are in the way, too, as long as they rest: vehicles
    float height = 1.5f;   ///< of the point above the target that stays in sight
    float radius = 0.25f;
    float delay = 0.5f;  ///< seconds, on the way back
    float enough = 0;    ///< metres that it turns for; with 0 it only comes closer
    /// Seconds for which something may stand between, as long as nothing has moved the camera yet: who drives
    /// on leaves an awning behind. Not the ground, of which nothing can be left out.
    float patience = 0;

    /// The nearest to the wanted place from where one sees `from`.
    Vector3 FindPlace(const Vector3& from, const Vector3& wanted, float seconds);
    /// For a target that turns to where the view looks: from there the view needs no turn aside any more.
    /// Gives its degrees.
    float TurnAlong();
    /// From the next cut on the view looks where it is asked to, however close that brings it, until the
    /// target has gone on, or for two seconds.
    void Hold() { willHold = true; }
    /// For a target that leads by its own turns: the view stays behind it. Where a wall leaves no room there,
    /// the camera rises and looks over the target's head. With `false` the picture leads again. Both end by
    /// themselves once there is room straight behind the target.
    void FollowTurn(bool value) {
        isFollowing = value;
        if (value) isHeld = false, staysBehind = true;
    }
    bool IsFollowingTurn() const { return isFollowing; }

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override {
        missing = untilLook = 0;
        isTurned = isCramped = false;
        StopFollowing();
        isHeld = std::exchange(willHold, false);
        held = 0;
        heldAt.reset();
    }

private:
    struct Turn {
        float up = 0, aside = 0;  ///< degrees
    };
    static Vector3 Turned(const Vector3& way, const Turn& turn);
    std::optional<RayHit> Meet(const Vector3& from, const Vector3& way) const;
    float FreeWay(const Vector3& from, const Vector3& way) const;
    Turn FindRoom(const Vector3& from, const Vector3& way) const;
    Turn FindRoomBehind(const Vector3& from, const Vector3& way) const;
    void LookForRoom(const Vector3& from, const Vector3& way);
    float Hurry(const Vector3& from, const Vector3& way);
    std::optional<float> FindRise(const Vector3& from, const Vector3& way) const;
    float Rise(const Vector3& from, const Vector3& way, float seconds);
    void StopFollowing() {
        isFollowing = staysBehind = false;
        risen = wantedRise = 0;
    }
    void Approach(float share);
    void StayAside(const Vector3& way);
    bool LetsPass(const Vector3& from, const Vector3& way, float seconds);
    bool LooksForRoom(const Vector3& from, const Vector3& way, float seconds);

    Turn turn, wantedTurn;
    float risen = 0;           ///< degrees over the target's head, besides the turn
    float wantedRise = 0;      ///< degrees, for the wanted turn
    float heading = 0;         ///< degrees, of the way to the wanted place
    float turned = 0;          ///< degrees by which that changed in this frame
    bool isTurned = false;     ///< as far as it wants: not after a cut
    bool isCramped = false;    ///< there is no room to see the target from
    float untilLook = 0;       ///< seconds until it looks for room again
    float missing = 0;         ///< metres that it is too close
    float waited = 0;          ///< seconds for which something has been in the way
    bool isFollowing = false;  ///< the target has turned, and there was no room straight behind it since
    bool staysBehind = false;  ///< likewise, also after the picture leads again
    bool willHold = false, isHeld = false;
    float held = 0;                 ///< seconds since the view has been held
    std::optional<Vector3> heldAt;  ///< where the target was then
};

/// Looks neither too steeply up nor down.
class PitchLockStage : public CameraStage {
public:
    static void Describe(TypeBuilder<PitchLockStage>& type);

    float lowest = -70, highest = 70;  ///< degrees; looking down counts up

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
};

}  // namespace platform
