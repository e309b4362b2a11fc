#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// All kinds of missions report their end here. The windows listen to these events.
struct EndOfMission {
    /// Raised shortly before the results are shown, so that other windows clear the screen.
    static inline StaticEvent<> OnResultsAwaited;
    /// Raised when the last step of a Mission is done: the HUD disappears.
    static inline StaticEvent<> OnLastStepDone;
    /// Raised to show the results; passes whether the player has won.
    static inline StaticEvent<bool> OnEnded;

    /// Decides that the mission is won or lost, before its results are shown. Returns false if the opposite
    /// was decided earlier.
    static bool Decide(bool isWin);
    /// Decides that the mission is won, and shows the results after `delay` seconds of real time. If the
    /// mission was already lost, the results show a defeat. If `mission` is destroyed in the meantime, no
    /// results are shown.
    static void WinLater(Component& mission, float delay);
};

}  // namespace Game
