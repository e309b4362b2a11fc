#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// How all kinds of missions end. They tell it here; the windows listen.
struct EndOfMission {
    static inline StaticEvent<> OnResultsAwaited;  ///< there is nothing else to see until they come
    static inline StaticEvent<> OnLastStepDone;    ///< of an authored one: its HUD goes at once
    static inline StaticEvent<bool> OnEnded;       ///< won or lost: the results come

    /// Says how the mission ends, before its results come. False when it has ended otherwise.
    static bool Decide(bool isWin);
    /// The results come after so many seconds of real time, if the mission is still there: those of a defeat
    /// that came first.
    static void WinLater(Component& mission, float delay);
};

}  // namespace Game
