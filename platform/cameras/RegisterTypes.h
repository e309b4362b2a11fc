#pragma once

namespace platform {

class TypeRegistry;

void RegisterCameraTypes(TypeRegistry& types);

}  // namespace platform
