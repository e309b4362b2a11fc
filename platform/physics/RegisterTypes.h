#pragma once

#include "platform/core/TypeRegistry.h"

namespace platform {

void RegisterPhysicsTypes(TypeRegistry& types);

}  // namespace platform
