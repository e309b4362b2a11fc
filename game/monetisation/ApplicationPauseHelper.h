#pragma once

#include "game/monetisation/PauseWatch.h"

namespace Game {

/// Reports when the player leaves the game or returns, as long as its scene exists.
class ApplicationPauseHelper : public PauseWatch<ApplicationPauseHelper> {
public:
    static void Describe(TypeBuilder<ApplicationPauseHelper>&) {}
};

}  // namespace Game
