#pragma once

#include "game/Static.h"
#include "game/shell/values/Stored.h"

namespace Game {

/// The controls and gauges around the game.
class GameplayWindow {
public:
    static inline Static<bool> showTutorialHandMovingOutVehicleButton{false};
    static inline const StoredFlag TutorialHandMovingOutVehicleButtonShowed{
        "GameplayWindow_TutorialHandMovingOutVehicleButtonShowed", FlagForm::One};
};

}  // namespace Game
