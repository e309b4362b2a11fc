#pragma once

#include <string_view>
#include <utility>

#include "game/base/Deeds.h"

namespace Game {

/// Adds up what grows in every frame, and tells it to its achievement in steps: the store isn't written to in
/// each frame, and little amounts don't get lost in large ones.
class AchievementTally {
public:
    constexpr AchievementTally(std::string_view name, float step) : name(name), step(step) {}
    void Add(float value) {
        sum += value;
        if (sum >= step) Deeds::Tell(name, std::exchange(sum, 0.0f));
    }

private:
    std::string_view name;
    float step, sum = 0;
};

}  // namespace Game
