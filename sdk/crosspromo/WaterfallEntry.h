#pragma once

#include "sdk/crosspromo/AdUnit.h"
#include "sdk/crosspromo/Content.h"

namespace Veltrane::CrossPromo {

/// Where a click leads.
struct ClickDestination {
    std::string appStoreProductPageId, appStoreId, alternativeClickUrl;
    std::string bundleId;        ///< package name of the promoted app in its store
    std::string vendorBundleId;  ///< package name of the store itself
    bool useDefaultPage = false;
    std::string storeUrl, webUrl, utmSource;
    std::string directClickLink;  ///< if not empty, a click opens this link instead of the store
};

/// The data of a campaign that WaterfallEntry and AdData have in common.
struct Campaign : ClickDestination {
    std::string creationId;  ///< only for banners: address of the HTML page that shows the banner
    std::string mediaType;
    std::string campaignId, creativeId, creativeName;
    bool ignoreWhitelist = false;  ///< shown even if the promoted app is installed
    std::vector<Content> contents;
};

/// One campaign as an IWaterfallsSource delivers it.
struct WaterfallEntry : Campaign {
    static void Describe(TypeBuilder<WaterfallEntry>& type);

    std::string internalId;       ///< package name of the promoted app
    std::string targetPlacement;  ///< name of the queue that the campaign belongs to
    std::string displayName;
    // Only used if `contents` is empty: `hostAssetUrl` is the address of the HTML page, and
    // `contentAssetsUrl` has the address of the video under the key "video".
    std::string hostAssetUrl;
    OrderedMap<std::string, std::string> contentAssetsUrl;
    std::vector<std::string> impressionUrls, clickUrls;  ///< tracking links with macros
    AdUnit adUnit = AdUnit::EmbeddedSquare;
};

}  // namespace Veltrane::CrossPromo
