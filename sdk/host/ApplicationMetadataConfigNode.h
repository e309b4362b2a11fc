#pragma once

#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Metadata::Configuration {

/// The addresses of the legal pages for devices that are set to one language.
struct LocalizedPrivacyPolicyUrls {
    NullableString isoLanguageCode;  ///< two letters, upper or lower case
    NullableString privacyPolicyUrl;
    NullableString termsOfServiceUrl;

    static void Describe(TypeBuilder<LocalizedPrivacyPolicyUrls>& type);
};

/// The configuration of the ApplicationMetadataService.
class ApplicationMetadataConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "core_applicationMetadata";
    std::string_view Key() const override { return ConfigKey; }

    NullableString termsOfServiceUrl;
    NullableString privacyPolicyUrl;
    /// An entry for the device's language replaces both addresses above.
    std::vector<LocalizedPrivacyPolicyUrls> localizedUrls;

    // Only for the tools that edit the configuration and build the application. The shipped configuration
    // doesn't contain these fields.
    int32_t companyIndex = 0;
    bool useCustomUrls = false;  ///< true when the addresses above were entered by hand
    NullableString appStoreId;   ///< the application's identifier in Apple's store

    static void Describe(TypeBuilder<ApplicationMetadataConfigNode>& type);
};

}  // namespace Veltrane::Metadata::Configuration
