#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane {

/// Registers basic types, for example DateTime and SmartProperty. Call it before the registration of any
/// module, because the modules' types refer to them.
void RegisterValueTypes(platform::TypeRegistry& types);

}  // namespace Veltrane
