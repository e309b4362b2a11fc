#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// All kinds of missions report their end here. The windows listen to these events.
struct EndOfMission {
    static inline StaticEvent<> OnResultsAwaited;  ///< clears the screen until the results are shown
    static inline StaticEvent<> OnLastStepDone;    ///< of an authored mission; hides its HUD at once
    static inline StaticEvent<bool> OnEnded;       ///< shows the results; true: the player has won

    /// Decides that the mission is won or lost, before its results are shown. Returns false if the opposite
    /// was decided earlier.
    static bool Decide(bool isWin);
    /// Decides that the mission is won, and shows the results after `delay` seconds of real time. If it was
    /// lost earlier, they show the defeat. They are not shown if `mission` is destroyed in the meantime.
    static void WinLater(Component& mission, float delay);
};

}  // namespace Game
