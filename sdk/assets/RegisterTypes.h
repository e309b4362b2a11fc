#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Assets {

void RegisterAssetsTypes(platform::TypeRegistry& types);  ///< after the core's

}  // namespace Veltrane::Assets
