#include "game/missions/EndOfMission.h"

#include "game/base/Later.h"
#include "game/missions/MissionController.h"

namespace Game {

bool EndOfMission::Decide(bool isWin) {
    auto missions = MissionController::Ins->Get();
    return !missions || missions->Decide(isWin);
}

void EndOfMission::WinLater(Component& mission, float delay) {
    AfterRealSeconds(mission, delay, [hasWon = Decide(true)](Component&) { OnEnded.Raise(hasWon); });
}

}  // namespace Game
