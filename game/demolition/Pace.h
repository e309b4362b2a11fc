#pragma once

namespace Game {

/// Limits something to once every `seconds`. The caller passes the time, so any clock will do.
class Pace {
public:
    bool IsDue(double now, double seconds) {
        // Seconds. Without this, rounding errors could delay the result by a physics step.
        constexpr double Rounding = 1e-4;
        if (now < next - Rounding) return false;
        next = now + seconds;
        return true;
    }

private:
    double next = 0;
};

}  // namespace Game
