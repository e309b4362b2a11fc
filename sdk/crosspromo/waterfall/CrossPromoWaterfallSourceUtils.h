#pragma once

#include "sdk/crosspromo/waterfall/QueueRecords.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// The words of the campaign server, and what this device is in them.
class CrossPromoWaterfallSourceUtils {
public:
    using AndroidTarget = CrossPromoClickTarget::CrossPromoAndroidTarget;

    static constexpr const char* AmazonAppStoreBundleId = "com.amazon.venezia";
    static constexpr const char* GooglePlayStoreBundleId = "com.android.vending";
    static constexpr const char* SamsungGalaxyStoreBundleId = "com.sec.android.app.samsungapps";
    static constexpr const char* HuaweiStoreBundleId = "com.huawei.appmarket";
    static constexpr const char* XiaomiStoreBundleId = "com.xiaomi.market";
    static constexpr const char* AppleAppStoreBundleId = "com.apple.appstore";

    // What an asset is made for
    static constexpr const char* EmbeddedVideoFormat = "hdEmbeddedFormat";
    static constexpr const char* VideoInterstitialFormat = "videoInterstitialFormat";
    static constexpr const char* HtmlInterstitialFormat = "htmlInterstitialFormat";
    static constexpr const char* VideoInterstitialFormatLandscape = "videoInterstitialFormatLandscape";
    static constexpr const char* HtmlInterstitialFormatLandscape = "htmlInterstitialFormatLandscape";
    static constexpr const char* VideoRewardedFormat = "videoRewardedFormat";
    static constexpr const char* HtmlRewardedFormat = "htmlRewardedFormat";
    static constexpr const char* VideoRewardedFormatLandscape = "videoRewardedFormatLandscape";
    static constexpr const char* HtmlRewardedFormatLandscape = "htmlRewardedFormatLandscape";
    static constexpr const char* HdBannerFormat = "hdBannerFormat";
    static constexpr const char* SdBannerFormat = "sdBannerFormat";
    static constexpr const char* GifInteractiveIconsFormat = "gifInteractiveIconFormat";
    static constexpr const char* BigInteractiveIconsFormat = "bigInteractiveIconsFormat";
    static constexpr const char* SmallInteractiveIconsFormat = "smallInteractiveIconsFormat";

    /// "android", "amazon" or "samsung", by the store that installed the game.
    static std::string GetPlatformID();
    static std::vector<std::string> GetSupportedClickTargets();
    static std::string GetAdUnitTypeString(AdUnit unit);
    static std::string GetVendorBundleId();  ///< the installing store's package

    static const QueueAsset* GetFromAssets(const std::vector<QueueAsset>& assets, std::string_view format);
    static AssetPtr CreateFromQueueModel(const QueueAsset& asset);
    static const CrossPromoQueue* GetQueueForAdUnit(const CrossPromoWaterfallResponse& response, AdUnit unit);

    struct StoreTarget {
        const AndroidTarget* target;  ///< none: the app isn't in a store that suits
        const char* vendorBundleId;
    };
    /// The one for the store that installed the game, else Google's.
    static StoreTarget ChooseStore(const CrossPromoClickTarget& clickTargets, std::string_view logPreamble);
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
