#pragma once

#include <string_view>

#include "game/base/Static.h"

namespace Game {

/// What the player has done that somebody counts: the achievements listen, and know each deed by its name.
struct Deeds {
    static inline StaticEvent<std::string_view, float> OnDeed;
    static void Tell(std::string_view name, float value = 1) { OnDeed.Raise(name, value); }
};

}  // namespace Game
