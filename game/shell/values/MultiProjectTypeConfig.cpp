#include "game/shell/values/MultiProjectTypeConfig.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"

namespace Game {

void MultiProjectTypeConfig::Describe(TypeBuilder<MultiProjectTypeConfig>& type) {
    type.Field<&MultiProjectTypeConfig::projectType>();
}

MultiProjectTypeConfig* MultiProjectTypeConfig::Instance() {
    if (!*instance) instance = Resources::Current().LoadSettings<MultiProjectTypeConfig>(configName);
    return instance->get();
}

int32_t MultiProjectTypeConfig::MultiProjectType() {
    auto config = Instance();
    return config ? config->projectType : static_cast<int32_t>(Unknown);
}

bool MultiProjectTypeConfig::ItsProjectType(std::initializer_list<int32_t> types) {
    return std::ranges::find(types, MultiProjectType()) != types.end();
}

void RegisterMultiProjectTypeConfig(TypeRegistry& types) {
    types.Add<MultiProjectTypeConfig>("MultiProject.MultiProjectTypeConfig");
}

}  // namespace Game
