/*
 * Gathers the registration functions of the advertisement types and passes them to AddTypes in one
 * list, under the label "Advertisements". The functions are declared here by hand instead of
 * through headers, so name and namespace must match their definitions exactly, or the program
 * doesn't link.
 */
#include "sdk/ads/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Quillfen::VezorEvidar {
// TypeSource is a function type, so this line and the similar ones below declare functions, not
// variables.
platform::TypeSource RegisterRAZIR;
}

namespace Veltrane::Advertisements {

TypeSource RegisterAdState, RegisterAdResult, RegisterAdControllers, RegisterAdUnitAccess,
    RegisterIAdvertisementsService, RegisterFullscreenControllers, RegisterAdvertisementsService,
    RegisterUserJourneyService;
namespace Banners {
TypeSource RegisterBannerController;
}
namespace Configuration {
TypeSource RegisterAdvertisementsConfigNode, RegisterRazirSelectorConfigNode;
}
namespace Mediation {
TypeSource RegisterMediationAdapterVersionInfo, RegisterMediationConfigNode,
    RegisterMediationFullscreenProviders, RegisterMediationBannerProvider;
}

void RegisterAdsTypes(TypeRegistry& types) {
    // A new registration function needs both a declaration above and an entry in this list; a
    // declaration alone registers nothing.
    AddTypes(types, "Advertisements",
             {RegisterAdState, RegisterAdResult, RegisterAdControllers, RegisterAdUnitAccess,
              RegisterIAdvertisementsService, Configuration::RegisterAdvertisementsConfigNode,
              Configuration::RegisterRazirSelectorConfigNode, RegisterFullscreenControllers,
              Banners::RegisterBannerController, RegisterUserJourneyService, RegisterAdvertisementsService,
              Mediation::RegisterMediationAdapterVersionInfo, Mediation::RegisterMediationConfigNode,
              Mediation::RegisterMediationFullscreenProviders, Mediation::RegisterMediationBannerProvider,
              Quillfen::VezorEvidar::RegisterRAZIR});
}

}  // namespace Veltrane::Advertisements
