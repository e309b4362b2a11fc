#include "game/base/MultiProjectService.h"

#include "platform/core/TypeRegistry.h"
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

void RegisterMultiProjectService(TypeRegistry& types) {
    types.Add<MultiProjectService, Veltrane::CoreService>("MultiProject.MultiProjectService");
}

}  // namespace Game
