#pragma once

namespace platform {

class TypeRegistry;

void RegisterSoundTypes(TypeRegistry& types);

}  // namespace platform
