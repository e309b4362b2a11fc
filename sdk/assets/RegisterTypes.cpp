#include "sdk/assets/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Assets::Config {
TypeSource RegisterAssetsConfigNode;
}

namespace Veltrane::Assets {

TypeSource RegisterCache, RegisterAssetsService;

void RegisterAssetsTypes(TypeRegistry& types) {
    AddTypes(types, "Core.Assets", {Config::RegisterAssetsConfigNode, RegisterCache, RegisterAssetsService});
}

}  // namespace Veltrane::Assets
