#pragma once

namespace platform {

class TypeRegistry;

void RegisterModelTypes(TypeRegistry& types);

}  // namespace platform
