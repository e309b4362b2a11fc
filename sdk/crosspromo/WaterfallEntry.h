#pragma once

#include "sdk/crosspromo/AdUnit.h"
#include "sdk/crosspromo/Content.h"

namespace Veltrane::CrossPromo {

/// What AdData takes over from a WaterfallEntry as it is.
struct Campaign {
    std::string creationId;  ///< of a banner: its container page
    std::string mediaType;
    std::string appStoreProductPageId, appStoreId, alternativeClickUrl;
    std::string bundleId;        ///< of the promoted app, as its store knows it
    std::string vendorBundleId;  ///< of the store's app
    bool useDefaultPage = false;
    std::string storeUrl, webUrl, utmSource;
    std::string campaignId, creativeId, creativeName;
    bool ignoreWhitelist = false;  ///< shown even to those who have the app
    std::string directClickLink;   ///< opened at once by a click
    std::vector<Content> contents;
};

/// One campaign as its source delivers it.
struct WaterfallEntry : Campaign {
    static void Describe(TypeBuilder<WaterfallEntry>& type);

    std::string internalId;       ///< the promoted app's package
    std::string targetPlacement;  ///< the queue that it belongs to
    std::string displayName;
    // In place of contents
    std::string hostAssetUrl;
    OrderedMap<std::string, std::string> contentAssetsUrl;
    std::vector<std::string> impressionUrls, clickUrls;  ///< with macros
    AdUnit adUnit = AdUnit::EmbeddedSquare;
};

}  // namespace Veltrane::CrossPromo
