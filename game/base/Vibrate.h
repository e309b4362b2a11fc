#pragma once

namespace Game {

/// Lets the phone vibrate once, unless the player has switched this off.
void Vibrate();

}  // namespace Game
