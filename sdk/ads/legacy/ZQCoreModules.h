#pragma once

#include "sdk/util/CoreModuleInfo.h"

namespace Quillfen::VezorEvidar {

/// The SDK's modules and their versions, by the older name.
struct ZQCoreModules {
    static const auto& Modules() { return Veltrane::ModuleInfo::CoreModuleInfo::Versions(); }
};

}  // namespace Quillfen::VezorEvidar
