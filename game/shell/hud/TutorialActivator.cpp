#include "game/shell/hud/TutorialActivator.h"

namespace Game {

void TutorialActivator::Describe(TypeBuilder<TutorialActivator>& type) {
    type.Field<&TutorialActivator::OnEnableEvent>().Field<&TutorialActivator::OnDisableEvent>();
}

void TutorialActivator::OnEnable() { StartRoutine(TellSoon(*this)); }

Routine TutorialActivator::TellSoon(TutorialActivator& activator) {
    co_yield Seconds(0.1f);
    activator.OnEnableEvent.Run();
}

void TutorialActivator::OnDisable() { OnDisableEvent.Run(); }

void RegisterTutorialActivator(TypeRegistry& types) {
    AddComponent<TutorialActivator>(types, "Game.TutorialActivator");
}

}  // namespace Game
