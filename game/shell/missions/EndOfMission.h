#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

// What all kinds of missions do when they end. Windows that a scene hasn't are left out.

void ShowEmptyWindow();  ///< holds the screen until the results
void ShowResult(bool isWin);
/// After so many seconds of real time, if the mission is still there.
void ShowWinLater(Component& mission, float delay);

}  // namespace Game
