#pragma once

#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Metadata::Configuration {

/// Addresses for those whose device speaks one language.
struct LocalizedPrivacyPolicyUrls {
    NullableString isoLanguageCode;  ///< two letters, in any case
    NullableString privacyPolicyUrl;
    NullableString termsOfServiceUrl;

    static void Describe(TypeBuilder<LocalizedPrivacyPolicyUrls>& type);
};

class ApplicationMetadataConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "core_applicationMetadata";
    std::string_view Key() const override { return ConfigKey; }

    NullableString termsOfServiceUrl;
    NullableString privacyPolicyUrl;
    std::vector<LocalizedPrivacyPolicyUrls> localizedUrls;  ///< stand before the two above

    // For the tools that edit and build; no part of the shipped configuration.
    int32_t companyIndex = 0;
    bool useCustomUrls = false;  ///< the addresses above were entered by hand
    NullableString appStoreId;   ///< in Apple's store

    static void Describe(TypeBuilder<ApplicationMetadataConfigNode>& type);
};

}  // namespace Veltrane::Metadata::Configuration
