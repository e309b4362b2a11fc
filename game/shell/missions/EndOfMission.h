#pragma once

#include "game/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

// What all kinds of missions do when they end.

void Vibrate();  ///< once, unless the player doesn't want it
void ShowEmptyWindow();
void HoldScreen();            ///< the same, and the controls go at once
void ShowResult(bool isWin);  ///< nothing in a scene without a ResultsWindow
/// After so many seconds of real time, if the mission is still there.
void ShowWinLater(Component& mission, float delay);

}  // namespace Game
