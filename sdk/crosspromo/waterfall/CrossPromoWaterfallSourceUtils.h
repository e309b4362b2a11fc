#pragma once

#include "sdk/crosspromo/waterfall/QueueRecords.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// Names that the campaign server uses, and functions to translate to and from its records.
class CrossPromoWaterfallSourceUtils {
public:
    using AndroidTarget = CrossPromoClickTarget::CrossPromoAndroidTarget;

    static constexpr const char* AmazonAppStoreBundleId = "com.amazon.venezia";
    static constexpr const char* GooglePlayStoreBundleId = "com.android.vending";
    static constexpr const char* SamsungGalaxyStoreBundleId = "com.sec.android.app.samsungapps";
    static constexpr const char* HuaweiStoreBundleId = "com.huawei.appmarket";
    static constexpr const char* XiaomiStoreBundleId = "com.xiaomi.market";
    static constexpr const char* AppleAppStoreBundleId = "com.apple.appstore";

    // Values of QueueAsset::adUnitFormat, which tells for which kind of advertisement a file is made.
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

    /// "amazon" if that store has installed the game, otherwise "android". In development builds, the
    /// configuration can replace this by the name of another store, for example "samsung".
    static std::string GetPlatformID();
    static std::vector<std::string> GetSupportedClickTargets();
    static std::string GetAdUnitTypeString(AdUnit unit);  ///< the server's name of the unit
    static std::string GetVendorBundleId();  ///< package name of the store that installed the game

    /// Returns the first file of this format, or null. Ignores letter case.
    static const QueueAsset* GetFromAssets(const std::vector<QueueAsset>& assets, std::string_view format);
    static AssetPtr CreateFromQueueModel(const QueueAsset& asset);
    /// Returns null if the answer has no campaigns for the unit.
    static const CrossPromoQueue* GetQueueForAdUnit(const CrossPromoWaterfallResponse& response, AdUnit unit);

    struct StoreTarget {
        const AndroidTarget* target;  ///< null if ChooseStore() finds no store that has the app
        const char* vendorBundleId;
    };
    /// Chooses the target for the store that installed the game. If there is none, chooses that for Google
    /// Play.
    static StoreTarget ChooseStore(const CrossPromoClickTarget& clickTargets, std::string_view logPreamble);
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
