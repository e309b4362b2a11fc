#include "platform/cameras/CameraStage.h"

#include <cmath>

namespace platform {

Vector3 DelayedPlace::Follow(const Vector3& wanted, float delay, float seconds) {
    if (!isKnown || delay <= 0) {
        place = wanted;
    } else if (seconds > 0) {
        // `place` follows `wanted` with the speed distance / delay. The formula assumes that `wanted` has
        // moved with constant speed since the last call. So the result doesn't depend on the frame rate.
        auto behind = (wanted - lastWanted) * (delay / seconds);
        place = wanted - behind + (place - lastWanted + behind) * std::exp(-seconds / delay);
    }
    isKnown = true;
    lastWanted = wanted;
    return place;
}

}  // namespace platform
