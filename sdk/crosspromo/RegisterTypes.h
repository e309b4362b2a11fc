#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::CrossPromo {

/// Call this after the types of services, advertisements and assets are registered.
void RegisterCrossPromoTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::CrossPromo
