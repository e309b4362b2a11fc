#include "game/shell/missions/EndOfMission.h"

#include "game/base/FindWindow.h"
#include "game/base/Later.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/ResultsWindow.h"

namespace Game {

void ShowEmptyWindow() {
    if (auto empty = FindWindow<EmptyWindow>()) empty->Show();
}

void ShowResult(bool isWin) {
    if (auto results = FindWindow<ResultsWindow>()) results->ShowResultPage(isWin);
}

void ShowWinLater(Component& mission, float delay) {
    if (!ResultsWindow::Decide(true)) return;
    AfterRealSeconds(mission, delay, [](Component&) { ShowResult(true); });
}

}  // namespace Game
