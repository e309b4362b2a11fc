#include "game/shell/missions/TriggerReset.h"

#include "game/shell/missions/TriggerGame.h"
#include "game/shell/windows/ResultsWindow.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

void TriggerReset::Describe(TypeBuilder<TriggerReset>& type) {
    type.Field<&TriggerReset::layerMask>().Field<&TriggerReset::delay>();
}

void TriggerReset::OnEnter(Collider& body) {
    if (called || !TriggerGame::IsIn(layerMask, body) || !TriggerGame::IsPlayer(body.Owner())) return;
    called = true;
    StartRoutine(Fail(*this));
}

Routine TriggerReset::Fail(TriggerReset& self) {
    co_yield Seconds(self.delay);
    self.called = false;
    if (auto results = Core::UI ? Core::UI->GetWindow<ResultsWindow>() : nullptr)
        results->ShowResultPage(false);
}

void RegisterTriggerReset(TypeRegistry& types) { AddComponent<TriggerReset>(types, "Game.TriggerReset"); }

}  // namespace Game
