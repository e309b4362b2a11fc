#include "sdk/host/ApplicationMetadataConfigNode.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/config/FieldAttributes.h"
#include "sdk/host/StoreVariants.h"
#include "sdk/json/JsonMarkers.h"

namespace Veltrane::Metadata::Configuration {

using Serialization::DontSerializeToJson;
using namespace StoreVariants;

void LocalizedPrivacyPolicyUrls::Describe(TypeBuilder<LocalizedPrivacyPolicyUrls>& type) {
    type.Field<&LocalizedPrivacyPolicyUrls::isoLanguageCode>()
        .Field<&LocalizedPrivacyPolicyUrls::privacyPolicyUrl>()
        .Field<&LocalizedPrivacyPolicyUrls::termsOfServiceUrl>();
}

void ApplicationMetadataConfigNode::Describe(TypeBuilder<ApplicationMetadataConfigNode>& type) {
    using Node = ApplicationMetadataConfigNode;
    type.With(ImportedIdPlatformConstraintAttribute{StorePlatform::Apple})
        .Field<&Node::companyIndex>(DontSerializeToJson{})
        .Field<&Node::useCustomUrls>(DontSerializeToJson{})
        .Field<&Node::termsOfServiceUrl>()
        .Field<&Node::privacyPolicyUrl>(HighlightIfNullOrEmptyAttribute{})
        .Field<&Node::localizedUrls>()
        .Field<&Node::appStoreId>(DontSerializeToJson{}, ImportedId("store_id", StorePlatform::Apple));
}

void RegisterApplicationMetadataConfigNode(TypeRegistry& types) {
    types.Add<LocalizedPrivacyPolicyUrls>("Veltrane.Metadata.Configuration.LocalizedPrivacyPolicyUrls");
    types.Add<ApplicationMetadataConfigNode>("Veltrane.Metadata.Configuration.ApplicationMetadataConfigNode");
}

}  // namespace Veltrane::Metadata::Configuration
