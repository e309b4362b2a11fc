#include "sdk/host/ApplicationMetadataService.h"

#include <algorithm>

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Device.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/host/SystemLocaleProvider.h"

namespace Veltrane::Metadata {
namespace {

std::string UrlFor(const NullableString& url, bool shouldGetMobileView) {
    return url.value_or("") + (shouldGetMobileView ? ApplicationMetadataService::MobileViewUrlSuffix : "");
}

}  // namespace

void IApplicationMetadataService::Describe(TypeBuilder<IApplicationMetadataService>& type) {
    type.With(ServiceIdentifyingTypeAttribute{});
}

void ApplicationMetadataService::Describe(TypeBuilder<ApplicationMetadataService>& type) {
    type.With(RequiredServicesAttribute{});
}

void ApplicationMetadataService::Initialize() {
    applicationIdentifier = Device::Current().program.packageId;
    configNode = Core::Config->GetConfigNode<Configuration::ApplicationMetadataConfigNode>();
}

std::string ApplicationMetadataService::GetPrivacyPolicyUrl(bool shouldGetMobileView) const {
    auto localized = FindLocalizedUrls();
    return UrlFor(localized ? localized->privacyPolicyUrl : configNode->privacyPolicyUrl,
                  shouldGetMobileView);
}

std::string ApplicationMetadataService::GetTermsOfServiceUrl(bool shouldGetMobileView) const {
    auto localized = FindLocalizedUrls();
    return UrlFor(localized ? localized->termsOfServiceUrl : configNode->termsOfServiceUrl,
                  shouldGetMobileView);
}

/// Returns the addresses for the device's language, or null if the configuration has none for it. If one of
/// them is empty, it stays empty: the general address doesn't replace it.
const Configuration::LocalizedPrivacyPolicyUrls* ApplicationMetadataService::FindLocalizedUrls() const {
    auto language = ToLower(SystemLocaleProvider::LanguageCode());
    auto& all = configNode->localizedUrls;
    auto found = std::ranges::find_if(
        all, [&](auto& urls) { return urls.isoLanguageCode && ToLower(*urls.isoLanguageCode) == language; });
    return found == all.end() ? nullptr : &*found;
}

void RegisterApplicationMetadataService(TypeRegistry& types) {
    types.AddInterface<IApplicationMetadataService, ICoreService>(
        "Veltrane.Metadata.IApplicationMetadataService");
    types.Add<ApplicationMetadataService, CoreService, IApplicationMetadataService>(
        "Veltrane.Metadata.ApplicationMetadataService");
}

}  // namespace Veltrane::Metadata
