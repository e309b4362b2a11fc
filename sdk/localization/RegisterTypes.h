#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Localization {

/// After the core's types and those of configured events.
void RegisterLocalizationTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::Localization
