#pragma once

#include <string>

#include "game/base/Static.h"

namespace Game {

/// A short message to the player about what has just happened. The HUD shows it for some seconds. `key`
/// is its translation key.
struct Remark {
    static inline StaticEvent<const std::string&> OnRemark;
    static void Make(const std::string& key) { OnRemark.Raise(key); }
};

}  // namespace Game
