#include "game/shell/missions/EndOfMission.h"

#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/missions/MissionController.h"
#include "game/shell/values/FindWindow.h"
#include "game/shell/values/Later.h"
#include "game/shell/windows/ResultsWindow.h"

namespace Game {

void ShowEmptyWindow() {
    if (auto empty = FindWindow<EmptyWindow>()) empty->Show();
}

void ShowResult(bool isWin) {
    if (auto results = FindWindow<ResultsWindow>()) results->ShowResultPage(isWin);
}

bool SettleMission(bool isWin) {
    auto missions = MissionController::Ins->Get();
    return !missions || missions->Settle(isWin);
}

void ShowWinLater(Component& mission, float delay) {
    if (!SettleMission(true)) return;
    AfterRealSeconds(mission, delay, [](Component&) { ShowResult(true); });
}

}  // namespace Game
