#pragma once

#include "sdk/util/Namespaces.h"

namespace platform {
class TypeRegistry;
}

namespace Veltrane {

/// The utilities' types that configurations and stored data may name, and the behaviour host. Once is enough.
void RegisterUtilityTypes(TypeRegistry& types);

}  // namespace Veltrane
