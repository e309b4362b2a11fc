#pragma once

#include <limits>
#include <optional>
#include <utility>

#include "platform/cameras/CameraStage.h"
#include "platform/scene/Layers.h"

namespace platform {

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

/// Keeps the camera out of walls, roofs and other static obstacles, and keeps the target in sight. If
/// something is in the way, the camera comes closer at once, and moves back slowly. Slim obstacles such as
/// trunks and lamps are ignored. If `enough` is set, the camera first turns up or aside around the target to
/// find room. It turns at once if the target would be hidden otherwise.
class KeepClearStage : public CameraStage {
public:
    static void Describe(TypeBuilder<KeepClearStage>& type);

    LayerMask layers = Layers::All;  ///< static obstacles in other layers are ignored
    /// Layers of vehicles. Vehicles that stand still are obstacles, too. All other moving objects are
    /// ignored.
    LayerMask parked = 0;
    float height = 1.5f;   ///< metres above the target's position; this point stays in sight
    float radius = 0.25f;  ///< metres of room that the camera needs to each side
    float delay = 0.5f;    ///< seconds, for moving back when the obstacle is gone
    /// Metres. If an obstacle leaves less room than this between the target and the camera, the camera turns
    /// to find more. 0: it never turns.
    float enough = 0;
    /// Seconds for which an obstacle may hide the target before the camera moves. It helps while driving,
    /// because a vehicle soon leaves an awning behind. If the ground hides the target, the camera moves at
    /// once: a game can fade out other obstacles, but not the ground.
    float patience = 0;

    /// Returns the camera's next place on its way to one near `wanted` from which `from` is in sight. Code
    /// that uses this stage without a rig has to call this once per frame.
    Vector3 FindPlace(const Vector3& from, const Vector3& wanted, float seconds);
    /// Ends the camera's turn to the side and returns its angle in degrees. The caller must turn the target
    /// by this angle: the target then faces where the camera looks, and the picture stays the same.
    float TurnAlong();
    /// Begins a hold at the next Cut(): until there is room straight behind the target, the camera doesn't
    /// turn by itself. If a wall is in its way, it moves to the side or closer to the target. This hold lasts
    /// two seconds at most.
    void Hold() { willHold = true; }
    /// Pass true while the target turns by itself, for example by keys, instead of turning to where the
    /// camera looks. The camera then stays behind the target. If a wall leaves no room there, the camera
    /// rises and looks over the target's head. Pass false while the player turns the view, after TurnAlong():
    /// this begins a hold, see Hold(), without a limit of time. With either value, the camera returns to
    /// normal by itself once there is room straight behind the target.
    void FollowTurn(bool value) {
        isFollowing = staysBehind = value;
        held = value ? 0 : std::numeric_limits<float>::infinity();
    }
    bool IsFollowingTurn() const { return isFollowing; }

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
    void Cut() override {
        missing = untilLook = sidestep = 0;
        hasView = isCramped = false;
        StopFollowing();
        constexpr float Longest = 2;  // seconds
        held = std::exchange(willHold, false) ? Longest : 0;
        if (held > 0) turn = {};
    }

private:
    /// How far the camera has turned around the target from its wanted place.
    struct Turn {
        float up = 0, aside = 0;  ///< degrees
    };
    static Vector3 TurnedBy(const Vector3& way, const Turn& turn);
    std::optional<RayHit> Meet(const Vector3& from, const Vector3& way) const;
    float FreeWay(const Vector3& from, const Vector3& way) const;
    Turn FindRoom(const Vector3& from, const Vector3& way) const;
    Turn FindRoomBehind(const Vector3& from, const Vector3& way) const;
    void LookForRoom(const Vector3& from, const Vector3& way);
    float TurnAtOnce(const Vector3& from, const Vector3& way);
    std::optional<float> FindRise(const Vector3& from, const Vector3& way) const;
    float Rise(const Vector3& from, const Vector3& way, float seconds);
    void StopFollowing() {
        isFollowing = staysBehind = false;
        risen = wantedRise = 0;
    }
    void Approach(float share);
    void StayAside(const Vector3& way);
    bool IgnoresObstacle(const Vector3& from, const Vector3& way, float seconds);
    bool LooksForRoom(const Vector3& from, const Vector3& way, float seconds);
    float FindSidestep(const Vector3& from, const CameraView& view) const;

    Turn turn, wantedTurn;     ///< the camera's present turn, and the turn that it approaches
    float risen = 0;           ///< degrees, added to `turn.up` to look over the target's head
    float wantedRise = 0;      ///< degrees to rise once the camera has reached `wantedTurn`
    float heading = 0;         ///< degrees; direction from the target to the camera's wanted place
    float turned = 0;          ///< degrees by which `heading` changed in this frame
    bool hasView = false;      ///< false after a cut: the camera then turns at once, not gradually
    bool isCramped = false;    ///< no turn gives enough room to see the target
    float untilLook = 0;       ///< seconds until the camera looks for room again
    float missing = 0;         ///< metres by which the camera is closer to the target than wanted
    float waited = 0;          ///< seconds for which something has hidden the target
    bool isFollowing = false;  ///< see FollowTurn()
    /// If true, the camera stays roughly behind the target: where a wall leaves no room, it rises instead of
    /// turning far to the side. Set by FollowTurn(true), and when a hold ends. Reset once there is room
    /// straight behind the target.
    bool staysBehind = false;
    bool willHold = false;  ///< the next Cut() begins a hold
    float held = 0;         ///< seconds until the hold ends; 0: there is none
    float sidestep = 0;     ///< metres to the right by which the camera avoids a wall, see FindSidestep()
};

/// Limits how steeply the camera looks up and down.
class PitchLockStage : public CameraStage {
public:
    static void Describe(TypeBuilder<PitchLockStage>& type);

    float lowest = -70, highest = 70;  ///< limits in degrees: negative is up, positive is down

    void Shape(CameraView& view, const CameraRig& rig, float seconds) override;
};

}  // namespace platform
