#include "platform/animation/Tween.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/core/Clock.h"

namespace platform {

float Eased(Ease ease, float share) {
    constexpr float Back = 1.70158f;  // makes BackIn and BackOut overshoot by 10 %
    auto left = 1 - share;
    switch (ease) {
        case Ease::In:
            return share * share;
        case Ease::Out:
            return 1 - left * left;
        case Ease::InOut:
            return (1 - std::cos(std::numbers::pi_v<float> * share)) / 2;
        case Ease::BackIn:
            return share * share * ((Back + 1) * share - Back);
        case Ease::BackOut:
            return 1 - left * left * ((Back + 1) * left - Back);
        default:
            return share;
    }
}

float Tween::At(float time) const {
    auto passed = seconds > 0 ? std::max(0.0f, time) / seconds : static_cast<float>(std::max(repeats, 1));
    auto round = std::floor(passed);
    if (repeats > 0 && passed >= static_cast<float>(repeats)) round = static_cast<float>(repeats - 1);
    auto share = std::min(passed - round, 1.0f);
    if (isBackAndForth && std::fmod(round, 2.0f) == 1) share = 1 - share;
    return from + (to - from) * Eased(ease, share);
}

Routine RunTween(Tween tween, std::function<void(float)> show, std::function<void()> ended) {
    float time = 0;
    while (true) {
        show(tween.At(time));
        if (tween.IsOver(time)) break;
        co_yield NextFrame();
        time += Clock::Current().Delta();
    }
    if (ended) ended();
}

}  // namespace platform
