#pragma once

namespace platform {

class TypeRegistry;

void RegisterPhysicsTypes(TypeRegistry& types);

}  // namespace platform
