#pragma once

#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"

namespace platform {

class CameraRig;

/// Where a camera is and what it takes in.
struct CameraView {
    Vector3 place;
    Quaternion rotation;
    float fieldOfView = 60;  ///< degrees
};

/// One thought on where a camera should be. A rig asks its stages one after the other; each changes what
/// those before it have found. A component beside the rig may be one, too.
class CameraStage {
public:
    virtual ~CameraStage() = default;
    static void Describe(TypeBuilder<CameraStage>&) {}

    virtual void Shape(CameraView& view, const CameraRig& rig, float seconds) = 0;
    virtual void Cut() {}  ///< the next view has nothing to do with the last one
};

/// Follows a place with a delay. Behind one that moves evenly it keeps an even distance, however long the
/// frames are: that is why nothing jerks.
class DelayedPlace {
public:
    /// After the delay about two thirds of a sudden move are made up for.
    Vector3 Follow(const Vector3& wanted, float delay, float seconds);
    void Forget() { isKnown = false; }

private:
    Vector3 place, lastWanted;
    bool isKnown = false;
};

}  // namespace platform
