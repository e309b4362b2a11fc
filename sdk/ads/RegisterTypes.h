#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Advertisements {

/// Call this after the types of the core and of the services are registered.
void RegisterAdsTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::Advertisements
