#pragma once

#include <string>

#include "sdk/crosspromo/DisplayedAdInfo.h"

namespace Veltrane::CrossPromo {

/// Makes links to app stores and opens them through the plug-in, see WebViewPlugin.
class AndroidStore {
public:
    static constexpr const char* GooglePlay = "com.android.vending";
    static constexpr const char* AmazonStore = "com.amazon.venezia";
    static constexpr const char* SamsungStore = "com.sec.android.app.samsungapps";
    static constexpr const char* GooglePlayStore = "play.google.com/store";

    /// Throws ArgumentError if `vendorBundleId` isn't one of the three stores above.
    static std::string GetStoreLink(const std::string& bundleId, const std::string& vendorBundleId,
                                    const std::string& utmSource);
    static void OpenStore(const IAdInfo& adInfo);
    static void OpenStore(const std::string& bundleId, const std::string& vendorBundleId,
                          const std::string& utmSource);
    /// Opens a link in the app of a store. If `overlayMode` is true, the store's page appears above the game.
    static void OpenStore(const std::string& vendorBundleId, const std::string& deeplink, bool overlayMode);
    static void OpenAppDirectly(const std::string& bundleId);  ///< starts an installed app
};

}  // namespace Veltrane::CrossPromo
