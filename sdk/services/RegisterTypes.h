#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane {

/// Consent, analytics, remote values, attribution and what else stands between the game and its vendors.
void RegisterServicesTypes(platform::TypeRegistry& types);

}  // namespace Veltrane
