#pragma once

#include "sdk/log/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Veltrane {

/// The core's types that configurations and stored data may name, and its services. Once is enough.
void RegisterCoreTypes(TypeRegistry& types);

}  // namespace Veltrane
