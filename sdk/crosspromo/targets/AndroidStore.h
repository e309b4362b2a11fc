#pragma once

#include <string>

#include "sdk/crosspromo/DisplayedAdInfo.h"

namespace Veltrane::CrossPromo {

/// Links to the stores that a device may have, and the way there through the plug-in.
class AndroidStore {
public:
    static constexpr const char* GooglePlay = "com.android.vending";
    static constexpr const char* AmazonStore = "com.amazon.venezia";
    static constexpr const char* SamsungStore = "com.sec.android.app.samsungapps";
    static constexpr const char* GooglePlayStore = "play.google.com/store";

    /// Throws ArgumentError for another store.
    static std::string GetStoreLink(const std::string& bundleId, const std::string& vendorBundleId,
                                    const std::string& utmSource);
    static void OpenStore(const IAdInfo& adInfo);
    static void OpenStore(const std::string& bundleId, const std::string& vendorBundleId,
                          const std::string& utmSource);
    /// Overlay: the store's page lies above the game.
    static void OpenStore(const std::string& vendorBundleId, const std::string& deeplink, bool overlayMode);
    static void OpenAppDirectly(const std::string& bundleId);
};

}  // namespace Veltrane::CrossPromo
