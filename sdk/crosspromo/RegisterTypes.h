#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::CrossPromo {

/// After the types of services, advertisements and assets.
void RegisterCrossPromoTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::CrossPromo
