#pragma once

#include <cstdint>
#include <functional>

#include "platform/core/Routine.h"

namespace platform {

enum class Ease : uint8_t {
    Linear,
    In,       ///< slow at first
    Out,      ///< slow at last
    InOut,    ///< both
    BackIn,   ///< draws back before it starts
    BackOut,  ///< goes a little too far and comes back
};
float Eased(Ease ease, float share);  ///< share and result go from 0 to 1

/// A value on its way to another.
struct Tween {
    float from = 0, to = 1;
    float seconds = 1;
    Ease ease = Ease::Out;
    int repeats = 1;              ///< 0: for ever
    bool isBackAndForth = false;  ///< every other time it goes back

    float At(float time) const;  ///< seconds since its start
    bool IsOver(float time) const { return repeats > 0 && time >= seconds * static_cast<float>(repeats); }
};

/// For Component::StartRoutine(): shows the value at once and then in every frame, the last one exactly.
Routine RunTween(Tween tween, std::function<void(float)> show, std::function<void()> ended = {});

}  // namespace platform
