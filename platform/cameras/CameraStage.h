#pragma once

#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "platform/render/Camera.h"

namespace platform {

class CameraRig;

/// Position, rotation and field of view of a camera.
struct CameraView {
    Vector3 place;
    Quaternion rotation;
    float fieldOfView = 60;       ///< degrees
    Vector4 cut = Camera::NoCut;  ///< Camera::cut
};

/// One step in finding a camera's view. A CameraRig calls its stages one after the other, and each changes
/// the view that the stages before it have found. Components on the rig's object can be stages, too.
class CameraStage {
public:
    virtual ~CameraStage() = default;
    static void Describe(TypeBuilder<CameraStage>&) {}

    /// Changes the view. `seconds` is the time since the last frame.
    virtual void Shape(CameraView& view, const CameraRig& rig, float seconds) = 0;
    /// Called when the camera jumps: the next view must not depend on earlier ones.
    virtual void Cut() {}
};

/// Follows a position with a delay. Behind a target with constant speed, it keeps a constant distance at any
/// frame rate, so nothing jerks.
class DelayedPlace {
public:
    /// Returns the new position. After a sudden move of `wanted`, it covers about two thirds of the way
    /// within `delay` seconds.
    Vector3 Follow(const Vector3& wanted, float delay, float seconds);
    void Forget() { isKnown = false; }  ///< the next Follow() starts at the wanted position

private:
    Vector3 place, lastWanted;
    bool isKnown = false;
};

}  // namespace platform
