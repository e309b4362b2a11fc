#pragma once

namespace platform {

class TypeRegistry;

void RegisterNavigationTypes(TypeRegistry& types);

}  // namespace platform
