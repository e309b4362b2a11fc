#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Advertisements {

/// After the core's types and those of the services.
void RegisterAdsTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::Advertisements
