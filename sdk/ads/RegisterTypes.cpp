#include "sdk/ads/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements {

TypeSource RegisterAdState, RegisterAdResult, RegisterIAdvertisementsService;
namespace Configuration {
TypeSource RegisterAdvertisementsConfigNode;
}

void RegisterAdsTypes(TypeRegistry& types) {
    AddTypes(types, "Advertisements",
             {RegisterAdState, RegisterAdResult, RegisterIAdvertisementsService,
              Configuration::RegisterAdvertisementsConfigNode});
}

}  // namespace Veltrane::Advertisements
