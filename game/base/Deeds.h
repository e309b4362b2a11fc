#pragma once

#include <string_view>

#include "game/base/Static.h"

namespace Game {

/// Tells the achievements what the player has done, so that they can count it. Each kind of deed has a name,
/// for example "marksman". `value` is added to the count.
struct Deeds {
    static inline StaticEvent<std::string_view, float> OnDeed;
    static void Tell(std::string_view name, float value = 1) { OnDeed.Raise(name, value); }
};

}  // namespace Game
