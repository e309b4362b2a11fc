/*
 * Describes the fields of the application's metadata, with its legal links and store ID, to the
 * type system. Fields that carry DontSerializeToJson are marked to stay out of JSON; the links
 * don't carry it.
 */
#include "sdk/services/ApplicationMetadataConfigNode.h"

#include "sdk/json/JsonMarkers.h"
#include "sdk/services/StoreVariants.h"

namespace Veltrane::Metadata::Configuration {

using Serialization::DontSerializeToJson;
using namespace StoreVariants;

void LocalizedPrivacyPolicyUrls::Describe(TypeBuilder<LocalizedPrivacyPolicyUrls>& type) {
    // The names are given as strings, so renaming a C++ member doesn't change the registered name.
    type.Field("isoLanguageCode", &LocalizedPrivacyPolicyUrls::isoLanguageCode)
        .Field("privacyPolicyUrl", &LocalizedPrivacyPolicyUrls::privacyPolicyUrl)
        .Field("termsOfServiceUrl", &LocalizedPrivacyPolicyUrls::termsOfServiceUrl);
}

void ApplicationMetadataConfigNode::Describe(TypeBuilder<ApplicationMetadataConfigNode>& type) {
    using Node = ApplicationMetadataConfigNode;
    // The platform here and the one in ImportedId() for `appStoreId` are both Apple; change them
    // together.
    type.With(ImportedIdPlatformConstraintAttribute{StorePlatform::Apple})
        .Field("companyIndex", &Node::companyIndex, DontSerializeToJson{})
        .Field("useCustomUrls", &Node::useCustomUrls, DontSerializeToJson{})
        .Field("termsOfServiceUrl", &Node::termsOfServiceUrl)
        .Field("privacyPolicyUrl", &Node::privacyPolicyUrl)
        .Field("localizedUrls", &Node::localizedUrls)
        .Field("appStoreId", &Node::appStoreId, DontSerializeToJson{},
               ImportedId("store_id", StorePlatform::Apple));
}

}  // namespace Veltrane::Metadata::Configuration
