/*
 * Turns per-frame progress into single Play() calls, with hasPlayed as the memory between frames.
 */
#include "sdk/effects/PlayOnceEffector.h"

namespace Veltrane::Effects {

void PlayOnceEffector::ProcessPlayForward(float t, bool) {
    if (followsTransitions) return;
    if (t <= 0) {
        hasPlayed = false;
    } else if (!hasPlayed) {
        hasPlayed = Play();
    }
}

void PlayOnceEffector::BeginTransition(bool takesPart) {
    // Set even if this effector takes no part, so that progress can't start it either.
    followsTransitions = true;
    if (takesPart) Play();
}

void PlayOnceEffector::Reset() {
    Stop();
    hasPlayed = false;
}

}  // namespace Veltrane::Effects
