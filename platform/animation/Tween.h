#pragma once

#include <cstdint>
#include <functional>

#include "platform/core/Routine.h"

namespace platform {

enum class Ease : uint8_t {
    Linear,
    In,       ///< starts slowly
    Out,      ///< ends slowly
    InOut,    ///< starts and ends slowly
    BackIn,   ///< moves back a little before it starts
    BackOut,  ///< goes a little too far and comes back
};
/// Converts the passed share of the time, 0 to 1, into the share of the way. With BackIn and BackOut, the
/// result can lie outside of 0 to 1.
float Eased(Ease ease, float share);

/// A number that changes from one value to another over time.
struct Tween {
    float from = 0, to = 1;
    float seconds = 1;
    Ease ease = Ease::Out;
    int repeats = 1;              ///< 0: repeats forever
    bool isBackAndForth = false;  ///< every second repetition runs from `to` back to `from`

    float At(float time) const;  ///< the value at `time` seconds after the start
    bool IsOver(float time) const { return repeats > 0 && time >= seconds * static_cast<float>(repeats); }
};

/// A routine for Component::StartRoutine(). It passes the value to `show` at once and then in every frame,
/// and calls `ended` after the last value. It stands still while the game's time is stopped, see
/// Clock::Scale().
Routine RunTween(Tween tween, std::function<void(float)> show, std::function<void()> ended = {});

}  // namespace platform
