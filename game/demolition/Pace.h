#pragma once

namespace Game {

/// Lets something happen once in so many seconds, by whichever clock its owner asks.
class Pace {
public:
    bool IsDue(double now, double seconds) {
        constexpr double Rounding = 1e-4;  // a tenth of a second is five steps, not six
        if (now < next - Rounding) return false;
        next = now + seconds;
        return true;
    }

private:
    double next = 0;
};

}  // namespace Game
