#pragma once

#include "sdk/util/CoreModuleInfo.h"

namespace Quillfen::VezorEvidar {

/// Older name of CoreModuleInfo, for code that still uses it: the SDK's modules and their versions.
struct ZQCoreModules {
    static const auto& Modules() { return Veltrane::ModuleInfo::CoreModuleInfo::Versions(); }
};

}  // namespace Quillfen::VezorEvidar
