#pragma once

#include <vector>

#include "game/Static.h"

namespace Game {

/// Game time stands still for as long as anybody holds it: the pause menu, a video, the rating window. One
/// for each who does; it lets go when it ends.
class TimeHold {
public:
    TimeHold() = default;
    TimeHold(const TimeHold&) = delete;
    TimeHold& operator=(const TimeHold&) = delete;
    ~TimeHold() { Release(); }

    void Take();
    void Release();
    bool IsTaken() const { return isTaken; }

    static void ReleaseAll();  ///< a scene begins

private:
    static inline Static<std::vector<TimeHold*>> holders;
    bool isTaken = false;
};

}  // namespace Game
