#include "platform/cameras/CameraStage.h"

#include <cmath>

namespace platform {

Vector3 DelayedPlace::Follow(const Vector3& wanted, float delay, float seconds) {
    if (!isKnown || delay <= 0) {
        place = wanted;
    } else if (seconds > 0) {
        // The speed of `place` is its distance from `wanted`, divided by `delay`. This is the exact solution
        // if `wanted` has moved with constant speed since the last call, so the frame rate doesn't matter.
        auto behind = (wanted - lastWanted) * (delay / seconds);
        place = wanted - behind + (place - lastWanted + behind) * std::exp(-seconds / delay);
    }
    isKnown = true;
    lastWanted = wanted;
    return place;
}

}  // namespace platform
