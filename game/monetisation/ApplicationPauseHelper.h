#pragma once

#include "game/monetisation/PauseWatch.h"

namespace Game {

/// The scene's.
class ApplicationPauseHelper : public PauseWatch<ApplicationPauseHelper> {
public:
    static void Describe(TypeBuilder<ApplicationPauseHelper>&) {}
};

}  // namespace Game
