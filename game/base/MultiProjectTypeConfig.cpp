/*
 * Names the variants for logs and the type registry, and answers which variant this build is. The
 * static queries go through Instance(), which loads the settings resource on first use and keeps
 * it in a shared static. If there is no resource, they report Unknown.
 */
#include "game/base/MultiProjectTypeConfig.h"

#include <algorithm>

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"

namespace Game {
namespace {

// Pads the number to two digits, so 7 becomes "Variant07". Unknown needs its own case, or it would
// come out as "Variant999".
std::string NameOf(MultiProjectTypeEnum type) {
    return type == Unknown ? "Unknown" : platform::Format("Variant{0:D2}", static_cast<int32_t>(type));
}

}  // namespace

void DescribeType(TypeBuilder<MultiProjectTypeEnum>& type) {
    // Relies on the enumerators from Variant00 to Variant42 having no gaps. A variant added after
    // Variant42 needs a new upper limit here.
    for (int32_t variant = Variant00; variant <= Variant42; ++variant) {
        auto value = static_cast<MultiProjectTypeEnum>(variant);
        type.Row(NameOf(value), value);
    }
    type.Row(NameOf(Unknown), Unknown);
}

void MultiProjectTypeConfig::Describe(TypeBuilder<MultiProjectTypeConfig>& type) {
    type.Field<&MultiProjectTypeConfig::projectType>().Method("UpdateProjectType",
                                                              &MultiProjectTypeConfig::UpdateProjectType);
}

MultiProjectTypeConfig* MultiProjectTypeConfig::Instance() {
    // A failed load leaves the pointer empty, so the next call tries again.
    if (!*instance) instance = Resources::Current().LoadSettings<MultiProjectTypeConfig>(configName);
    return instance->get();
}

MultiProjectTypeEnum MultiProjectTypeConfig::MultiProjectType() {
    auto config = Instance();
    return config ? config->projectType : Unknown;
}

bool MultiProjectTypeConfig::ItsProjectType(std::initializer_list<MultiProjectTypeEnum> types) {
    return std::ranges::find(types, MultiProjectType()) != types.end();
}

std::string MultiProjectTypeConfig::ProjectName() const { return "<b>" + NameOf(projectType) + "</b>"; }

void RegisterMultiProjectTypeConfig(TypeRegistry& types) {
    types.Add<MultiProjectTypeEnum>("MultiProject.MultiProjectTypeEnum");
    types.Add<MultiProjectTypeConfig>("MultiProject.MultiProjectTypeConfig");
}

}  // namespace Game
