#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Localization {

/// Call it after RegisterCoreTypes() and RegisterEventTypes().
void RegisterLocalizationTypes(platform::TypeRegistry& types);

}  // namespace Veltrane::Localization
