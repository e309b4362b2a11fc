#include "game/shell/missions/TriggerReset.h"

#include "game/shell/missions/EndOfMission.h"
#include "game/shell/missions/TriggerGame.h"
#include "game/shell/windows/ResultsWindow.h"

namespace Game {

void TriggerReset::Describe(TypeBuilder<TriggerReset>& type) {
    type.Field<&TriggerReset::layerMask>().Field<&TriggerReset::delay>();
}

void TriggerReset::OnEnter(Collider& body) {
    if (called || !TriggerGame::IsIn(layerMask, body) || !TriggerGame::IsPlayer(body.Owner())) return;
    called = true;
    ResultsWindow::Decide(false);
    StartRoutine(Fail(*this));
}

Routine TriggerReset::Fail(TriggerReset& self) {
    co_yield Seconds(self.delay);
    self.called = false;
    ShowResult(false);
}

void RegisterTriggerReset(TypeRegistry& types) { AddComponent<TriggerReset>(types, "Game.TriggerReset"); }

}  // namespace Game
