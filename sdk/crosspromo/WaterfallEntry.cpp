#include "sdk/crosspromo/WaterfallEntry.h"

namespace Veltrane::CrossPromo {

void WaterfallEntry::Describe(TypeBuilder<WaterfallEntry>& type) {
    using Entry = WaterfallEntry;
    type.Field<&Entry::internalId>()
        .Field<&Entry::targetPlacement>()
        .Field<&Entry::hostAssetUrl>()
        .Field<&Entry::contentAssetsUrl>()
        .Field<&Entry::contents>()
        .Field<&Entry::displayName>()
        .Field<&Entry::creationId>()
        .Field<&Entry::mediaType>()
        .Field<&Entry::appStoreProductPageId>()
        .Field<&Entry::appStoreId>()
        .Field<&Entry::alternativeClickUrl>()
        .Field<&Entry::bundleId>()
        .Field<&Entry::vendorBundleId>()
        .Field<&Entry::useDefaultPage>()
        .Field<&Entry::storeUrl>()
        .Field<&Entry::webUrl>()
        .Field<&Entry::utmSource>()
        .Field<&Entry::impressionUrls>()
        .Field<&Entry::clickUrls>()
        .Field<&Entry::adUnit>()
        .Field<&Entry::campaignId>()
        .Field<&Entry::creativeId>()
        .Field<&Entry::creativeName>()
        .Field<&Entry::ignoreWhitelist>()
        .Field<&Entry::directClickLink>();
}

}  // namespace Veltrane::CrossPromo
