#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/input/Input.h"

namespace Game {

/// What a keyboard and a mouse say, for everything that they may move.
struct DesktopInput {
    static bool IsDown(Key key);  ///< false while keys write a text, or something has taken over the screen
    static Vector2 Letters();     ///< W A S D: to the right and ahead, each from -1 to 1
    static Vector2 Arrows();      ///< the same by the arrow keys
    static Vector2 Direction();   ///< by either
    static Vector2 Pointer();     ///< pixels from the lower left corner; a finger's while there is one
    static bool FiredOne();       ///< a press of the mouse, a finger or the control key in this frame
};

}  // namespace Game
