#include "sdk/services/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

TypeSource RegisterServiceContracts;
namespace Attribution::AppsFlyer {
TypeSource RegisterAppsFlyerService;
}
namespace Attribution::AppsFlyer::Configuration {
TypeSource RegisterAppsFlyerConfigNode;
}
namespace Facebook {
TypeSource RegisterFacebookService;
}
namespace Firebase {
TypeSource RegisterFirebaseService, RegisterFirebaseRemoteConfigService, RegisterFirebaseRemoteConfigHandler,
    RegisterFirebaseMessagingService, RegisterFirebaseCrashlyticsService,
    RegisterFirebaseInAppMessagingService;
}
namespace Native::Permissions {
TypeSource RegisterNativePermissionsService;
}
namespace Privacy {
TypeSource RegisterConsentService, RegisterUsercentricsConsentView, RegisterAdvertisingIdService;
}

void RegisterServicesTypes(TypeRegistry& types) {
    AddTypes(types, "Core.Services",
             {RegisterServiceContracts, Privacy::RegisterConsentService,
              Privacy::RegisterUsercentricsConsentView, Privacy::RegisterAdvertisingIdService,
              Firebase::RegisterFirebaseService, Firebase::RegisterFirebaseRemoteConfigService,
              Firebase::RegisterFirebaseRemoteConfigHandler, Firebase::RegisterFirebaseMessagingService,
              Firebase::RegisterFirebaseCrashlyticsService, Firebase::RegisterFirebaseInAppMessagingService,
              Attribution::AppsFlyer::Configuration::RegisterAppsFlyerConfigNode,
              Attribution::AppsFlyer::RegisterAppsFlyerService, Facebook::RegisterFacebookService,
              Native::Permissions::RegisterNativePermissionsService});
}

}  // namespace Veltrane
