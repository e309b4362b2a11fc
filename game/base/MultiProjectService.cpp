#include "game/base/MultiProjectService.h"

#include "game/base/Show.h"
#include "sdk/log/Log.h"

namespace Game {

void MultiProjectService::Initialize() { Veltrane::Log::Info("MultiProjectService is initialized."); }
void MultiProjectService::Deinitialize() { Veltrane::Log::Info("MultiProjectService is deinitialized."); }

void GameConfigNode::Describe(TypeBuilder<GameConfigNode>& type) {
    type.Field<&GameConfigNode::EnableByDefault>();
}

std::string_view GameConfigNode::Key() const {
    throw NotSupportedError("A section of the game's configuration needs a key of its own.");
}

void DisableOnChineseBuild::Describe(TypeBuilder<DisableOnChineseBuild>& type) {
    type.Field<&DisableOnChineseBuild::disableThisObject>()
        .Field<&DisableOnChineseBuild::disableObjects>()
        .Field<&DisableOnChineseBuild::enableObjects>();
}

void DisableOnChineseBuild::OnCreate() {
    SetAllActive(disableObjects, true);
    SetAllActive(enableObjects, false);
}

void RegisterMultiProjectService(TypeRegistry& types) {
    types.Add<MultiProjectService, Veltrane::CoreService>("MultiProject.MultiProjectService");
    AddComponent<DisableOnChineseBuild>(types, "Game.DisableOnChineseBuild");
}

}  // namespace Game
