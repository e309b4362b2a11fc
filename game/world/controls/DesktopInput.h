#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/input/Input.h"

namespace Game {

/// Reads keyboard and mouse for everything that the player controls by them. No key is down and nothing is
/// fired while the player types text, or while a page or the testers' overlay covers the game.
struct DesktopInput {
    static bool IsDown(Key key);
    static bool WentDown(Key key);  ///< in this frame
    static Vector2 Letters();       ///< W A S D: x to the right, y ahead, each from -1 to 1
    static Vector2 Arrows();        ///< the same for the arrow keys
    static Vector2 Direction();     ///< the same for both sets of keys together
    /// Pixels from the lower left corner; the finger's place or, without a finger, the mouse's.
    static Vector2 Pointer();
    static bool FiredOne();  ///< whether a mouse button, a finger or the control key went down in this frame
};

}  // namespace Game
