#pragma once

#include <string_view>
#include <utility>

#include "game/base/Deeds.h"

namespace Game {

/// Counts something that grows in every frame, for example the metres that the player has walked, and
/// reports it to an achievement in steps of a given size. So the storage isn't written in each frame, and
/// small amounts aren't rounded away when they are added to a large number.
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
