#include "game/shell/missions/EndOfMission.h"

#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/values/FindWindow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "sdk/services/BehaviourHost.h"

namespace Game {

void ShowEmptyWindow() {
    if (auto empty = FindWindow<EmptyWindow>()) empty->Show();
}

void ShowResult(bool isWin) {
    if (auto results = FindWindow<ResultsWindow>()) results->ShowResultPage(isWin);
}

void ShowWinLater(Component& mission, float delay) {
    if (!Core::BehaviourHost) return;
    Core::BehaviourHost->InvokeAfterRealtime(
        [mission = Ref(&mission)] {
            if (mission) ShowResult(true);
        },
        delay);
}

}  // namespace Game
