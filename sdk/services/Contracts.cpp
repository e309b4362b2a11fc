#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/services/IAdvertisingIdService.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/IConsentService.h"
#include "sdk/services/IFacebookService.h"
#include "sdk/services/IFirebaseCrashlyticsService.h"
#include "sdk/services/IFirebaseInAppMessagingService.h"
#include "sdk/services/IFirebaseMessagingService.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"
#include "sdk/services/IFirebaseService.h"
#include "sdk/services/INativePermissionsService.h"

// Describes the interfaces of the vendors' services, by which Core::GetService() finds them. If a service
// with `isFailureFatal` fails to start, the SDK's start fails, unless the configuration lists the service in
// ignoredInitializationFailureTypes.

namespace Veltrane {
namespace {

template <class Service>
void IdentifyByInterface(TypeBuilder<Service>& type, bool isFailureFatal = false) {
    type.With(ServiceIdentifyingTypeAttribute{})
        .With(ServiceInitializationConfigurationAttribute{isFailureFatal});
}

/// The value's name or, if it has none, its number.
template <class Enum>
std::string NameOf(Enum value) {
    for (auto& row : TypeOf<Enum>().Rows()) {
        if (row.value == static_cast<int32_t>(value)) return row.name;
    }
    return NumberText(static_cast<int32_t>(value));
}

}  // namespace

namespace Privacy {

void DescribeType(TypeBuilder<ConsentType>& type) {
    type.Row("None", ConsentType::None)
        .Row("Legal", ConsentType::Legal)
        .Row("AdvertisingIdentifier", ConsentType::AdvertisingIdentifier)
        .Row("All", ConsentType::All);
}

std::string ToText(ConsentType types) { return NameOf(types); }

void DescribeType(TypeBuilder<ConsentStatus>& type) {
    type.Row("Unknown", ConsentStatus::Unknown)
        .Row("Granted", ConsentStatus::Granted)
        .Row("Denied", ConsentStatus::Denied)
        .Row("Unavailable", ConsentStatus::Unavailable);
}

std::string ToText(ConsentStatus status) { return NameOf(status); }

void IConsentService::Describe(TypeBuilder<IConsentService>& type) { IdentifyByInterface(type); }

}  // namespace Privacy

namespace AdvertisingId {
void IAdvertisingIdService::Describe(TypeBuilder<IAdvertisingIdService>& type) { IdentifyByInterface(type); }
}  // namespace AdvertisingId

namespace Attribution {

void DescribeType(TypeBuilder<AdRevenueMediation>& type) {
    type.Row("PrimaryMediation", AdRevenueMediation::PrimaryMediation)
        .Row("AppLovinMax", AdRevenueMediation::AppLovinMax)
        .Row("Custom", AdRevenueMediation::Custom)
        .Row("Direct", AdRevenueMediation::Direct)
        .Row("Other", AdRevenueMediation::Other);
}

std::string ToText(AdRevenueMediation mediation) { return NameOf(mediation); }

void IAttributionService::Describe(TypeBuilder<IAttributionService>& type) {
    IdentifyByInterface(type, true);
}

}  // namespace Attribution

namespace Facebook {
void IFacebookService::Describe(TypeBuilder<IFacebookService>& type) { IdentifyByInterface(type); }
}  // namespace Facebook

namespace Firebase {

void IFirebaseService::Describe(TypeBuilder<IFirebaseService>& type) { IdentifyByInterface(type, true); }
void IFirebaseRemoteConfigService::Describe(TypeBuilder<IFirebaseRemoteConfigService>& type) {
    IdentifyByInterface(type, true);
}
void IFirebaseMessagingService::Describe(TypeBuilder<IFirebaseMessagingService>& type) {
    IdentifyByInterface(type, true);
}
void IFirebaseCrashlyticsService::Describe(TypeBuilder<IFirebaseCrashlyticsService>& type) {
    IdentifyByInterface(type, true);
}
void IFirebaseInAppMessagingService::Describe(TypeBuilder<IFirebaseInAppMessagingService>& type) {
    IdentifyByInterface(type, true);
}

}  // namespace Firebase

namespace Native::Permissions {
void INativePermissionsService::Describe(TypeBuilder<INativePermissionsService>& type) {
    IdentifyByInterface(type);
}
}  // namespace Native::Permissions

void RegisterServiceContracts(TypeRegistry& types) {
    types.Add<Privacy::ConsentType>("Veltrane.Privacy.ConsentType");
    types.Add<Privacy::ConsentStatus>("Veltrane.Privacy.ConsentStatus");
    types.AddInterface<Privacy::IConsentService, ICoreService>("Veltrane.Privacy.IConsentService");
    types.AddInterface<AdvertisingId::IAdvertisingIdService, ICoreService>(
        "Veltrane.AdvertisingId.IAdvertisingIdService");
    types.AddInterface<Attribution::IAttributionService, ICoreService>(
        "Veltrane.Attribution.IAttributionService");
    types.AddInterface<Facebook::IFacebookService, ICoreService>("Veltrane.Facebook.IFacebookService");
    types.AddInterface<Firebase::IFirebaseService, ICoreService>("Veltrane.Firebase.IFirebaseService");
    types.AddInterface<Firebase::IFirebaseRemoteConfigService, ICoreService>(
        "Veltrane.Firebase.IFirebaseRemoteConfigService");
    types.AddInterface<Firebase::IFirebaseMessagingService, ICoreService>(
        "Veltrane.Firebase.IFirebaseMessagingService");
    types.AddInterface<Firebase::IFirebaseCrashlyticsService, ICoreService>(
        "Veltrane.Firebase.IFirebaseCrashlyticsService");
    types.AddInterface<Firebase::IFirebaseInAppMessagingService, ICoreService>(
        "Veltrane.Firebase.IFirebaseInAppMessagingService");
    types.AddInterface<Native::Permissions::INativePermissionsService, ICoreService>(
        "Veltrane.Native.Permissions.INativePermissionsService");
}

}  // namespace Veltrane
