#pragma once

#include "game/shell/hud/TutorialManager.h"

namespace Game {

/// Does something of its own while a tutorial step shows.
class ITutorialStepReceiver {
public:
    virtual ~ITutorialStepReceiver() = default;
    virtual void OnTutorialStepStart(const TutorialManager::TutorialStep& step) = 0;
    virtual void OnTutorialStepEnd(const TutorialManager::TutorialStep& step) = 0;
};

}  // namespace Game
