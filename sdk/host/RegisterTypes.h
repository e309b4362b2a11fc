#pragma once

#include "sdk/log/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Veltrane {

/// Registers the services of sdk/core and sdk/host, and the types that configurations and stored data may
/// name. Call it once, before the other modules register theirs.
void RegisterCoreTypes(TypeRegistry& types);

}  // namespace Veltrane
