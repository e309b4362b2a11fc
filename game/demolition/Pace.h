#pragma once

namespace Game {

/// Limits something to once every `seconds`. The caller passes the time, so any clock will do.
class Pace {
public:
    bool IsDue(double now, double seconds) {
        constexpr double Rounding = 1e-4;  // seconds; keeps rounding errors from adding a physics step
        if (now < next - Rounding) return false;
        next = now + seconds;
        return true;
    }

private:
    double next = 0;
};

}  // namespace Game
