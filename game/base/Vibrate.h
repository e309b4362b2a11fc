#pragma once

namespace Game {

/// Once, unless the player doesn't want it.
void Vibrate();

}  // namespace Game
