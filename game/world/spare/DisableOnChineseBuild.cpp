#include "game/world/spare/DisableOnChineseBuild.h"

#include "game/base/Show.h"
#include "platform/core/TypeSource.h"

namespace Game {

void DisableOnChineseBuild::Describe(TypeBuilder<DisableOnChineseBuild>& type) {
    type.Field<&DisableOnChineseBuild::disableThisObject>()
        .Field<&DisableOnChineseBuild::disableObjects>()
        .Field<&DisableOnChineseBuild::enableObjects>();
}

void DisableOnChineseBuild::OnCreate() {
    SetAllActive(disableObjects, true);
    SetAllActive(enableObjects, false);
}

void RegisterDisableOnChineseBuild(TypeRegistry& types) {
    AddComponent<DisableOnChineseBuild>(types, "Game.DisableOnChineseBuild");
}

}  // namespace Game
