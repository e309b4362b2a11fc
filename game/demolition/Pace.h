#pragma once

#include "platform/core/Clock.h"

namespace Game {

/// Limits something to once every `seconds`. The caller passes the time, so any clock will do.
class Pace {
public:
    bool IsDue(double now, double seconds) {
        // Seconds. Without this, rounding errors could delay the result by a physics step.
        constexpr double Rounding = 1e-4;
        if (now < next - Rounding) return false;
        // If it was due between two frames, count from then. Otherwise work would take longer at low frame
        // rates.
        auto late = now - next;
        next = now + seconds - (late < platform::Clock::Current().Delta() ? late : 0);
        return true;
    }

private:
    double next = 0;
};

}  // namespace Game
