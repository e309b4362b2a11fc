#include "game/missions/EndOfMission.h"

#include "game/base/Later.h"
#include "game/missions/MissionController.h"

namespace Game {

bool EndOfMission::Decide(bool isWin) {
    auto missions = MissionController::Ins->Get();
    return !missions || missions->Decide(isWin);
}

void EndOfMission::WinLater(Component& mission, float delay) {
    if (!Decide(true)) return;
    AfterRealSeconds(mission, delay, [](Component&) { OnEnded.Raise(true); });
}

}  // namespace Game
