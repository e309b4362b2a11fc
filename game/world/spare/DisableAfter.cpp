#include "game/world/spare/DisableAfter.h"

namespace Game {

void DisableAfter::Describe(TypeBuilder<DisableAfter>& type) {
    type.Field<&DisableAfter::disableTime>().Method("DisableObject", &DisableAfter::DisableObject);
}

void DisableAfter::OnEnable() {
    CancelCalls("DisableObject");
    CallLater("DisableObject", disableTime);
}

void RegisterDisableAfter(TypeRegistry& types) { AddComponent<DisableAfter>(types, "Game.DisableAfter"); }

}  // namespace Game
