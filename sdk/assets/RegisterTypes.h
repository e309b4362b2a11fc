#pragma once

namespace platform {
class TypeRegistry;
}

namespace Veltrane::Assets {

void RegisterAssetsTypes(platform::TypeRegistry& types);  ///< call it after RegisterCoreTypes()

}  // namespace Veltrane::Assets
