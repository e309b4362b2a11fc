#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane {

/// Registers the services that connect the game to vendors, for example for consent, analytics and
/// attribution.
void RegisterServicesTypes(platform::TypeRegistry& types);

}  // namespace Veltrane
