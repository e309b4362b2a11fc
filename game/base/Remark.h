#pragma once

#include <string>

#include "game/base/Static.h"

namespace Game {

/// A few words for the player on what has just happened: the window over the game shows them briefly. They
/// are known by the key of their text.
struct Remark {
    static inline StaticEvent<const std::string&> OnRemark;
    static void Make(const std::string& key) { OnRemark.Raise(key); }
};

}  // namespace Game
