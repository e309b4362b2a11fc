#pragma once

#include "game/Static.h"

namespace Game {

/// The tutorial of the police game.
class KestrowManager {
public:
    static inline Static<bool> showTutorialHandcuffButton{false};
};

}  // namespace Game
