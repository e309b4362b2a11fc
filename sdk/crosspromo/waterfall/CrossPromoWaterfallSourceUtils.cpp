/*
 * Translates between the campaign server's names and records and the SDK's own types, and chooses
 * the store that a click leads to. GetPlatformID() is the base: the supported click targets, the
 * vendor's package name and the choice of store depend on its answer. The functions keep no state
 * and read the device facts and the configuration again at each call.
 */
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceUtils.h"

#include "platform/core/Text.h"
#include "platform/device/Device.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceConfigNode.h"
#include "sdk/log/Log.h"
#include "sdk/util/Application.h"
#include "sdk/util/Platform.h"

namespace Veltrane::CrossPromo::WaterfallSource {

using Utils = CrossPromoWaterfallSourceUtils;

// The configured store counts only in a development build on Android with emulation switched on.
// Elsewhere the installer decides, and "samsung" can't be returned.
std::string Utils::GetPlatformID() {
    if (Host::Application::IsDevelopmentBuild() && Platform::Current() == Platform::Android) {
        auto node = CrossPromoWaterfallSourceConfigNode::Current();
        if (node->emulateTargetStore) {
            switch (node->emulatedTargetStore) {
                case EmulatedStore::GooglePlay:
                    return "android";
                case EmulatedStore::AmazonApps:
                    return "amazon";
                case EmulatedStore::SamsungGalaxy:
                    return "samsung";
            }
            // Reached only if the configured value is none of the three stores.
            throw ArgumentError(Format("Could not match store {0}.", node->emulatedTargetStore));
        }
    }
    return Device::Current().facts.installer == AmazonAppStoreBundleId ? "amazon" : "android";
}

// "android" stays in the list for other stores because ChooseStore() falls back to Google Play.
// For "amazon" the result is {"android", "amazon", "web"}. The early return keeps "android" from
// being listed twice.
std::vector<std::string> Utils::GetSupportedClickTargets() {
    auto platform = GetPlatformID();
    if (platform == "android") return {"android", "web"};
    return {"android", platform, "web"};
}

std::string Utils::GetAdUnitTypeString(AdUnit unit) {
    switch (unit) {
        case AdUnit::EmbeddedSquare:
            return "embedded";
        case AdUnit::Banner:
            return "banner";
        case AdUnit::Interstitial:
            return "interstitial";
        case AdUnit::Rewarded:
            return "rewarded";
        case AdUnit::InteractiveIcon:
            return "interactiveIcons";
        // This page has no name here; MoreGamesWaterfallSource writes its own into the query.
        case AdUnit::MoreGames:
            break;
    }
    return "unknown";
}

// A known installer takes precedence over an emulated store. Without one, GetPlatformID() can give
// "amazon" or "samsung" only through emulation, and otherwise the result is Google Play.
std::string Utils::GetVendorBundleId() {
    auto& installer = Device::Current().facts.installer;
    if (!installer.empty()) return installer;
    auto platform = GetPlatformID();
    if (platform == "amazon") return AmazonAppStoreBundleId;
    if (platform == "samsung") return SamsungGalaxyStoreBundleId;
    return GooglePlayStoreBundleId;
}

// The result points into `assets`, so it is valid only while that vector exists and isn't
// modified.
const QueueAsset* Utils::GetFromAssets(const std::vector<QueueAsset>& assets, std::string_view format) {
    auto wanted = ToLower(format);
    auto found = std::ranges::find_if(
        assets, [&](const QueueAsset& asset) { return ToLower(asset.adUnitFormat) == wanted; });
    return found == assets.end() ? nullptr : &*found;
}

AssetPtr Utils::CreateFromQueueModel(const QueueAsset& model) {
    auto asset = std::make_shared<Asset>();
    asset->RemoteUri = model.url;
    // The values are matched by position, so their order must follow that of AssetInfo.
    asset->AssetInfo =
        std::make_shared<AssetInfo>(AssetInfo{model.adUnitFormat, model.assetId, model.originalName,
                                              model.size, model.isSplitScreen, model.isMoreGames});
    return asset;
}

// Unlike GetFromAssets(), this compares the names with regard to letter case. The result points
// into `response` and must not outlive it.
const CrossPromoQueue* Utils::GetQueueForAdUnit(const CrossPromoWaterfallResponse& response, AdUnit unit) {
    auto found = std::ranges::find(response.queues, GetAdUnitTypeString(unit), &CrossPromoQueue::adUnit);
    return found == response.queues.end() ? nullptr : &*found;
}

// The returned target is owned by `targets`. Callers must check it for null, because the package
// name is set even if there is no Google Play target.
Utils::StoreTarget Utils::ChooseStore(const CrossPromoClickTarget& targets, std::string_view logPreamble) {
    auto platform = GetPlatformID();
    if (platform == "amazon" && targets.amazonStore) {
        return {targets.amazonStore.get(), AmazonAppStoreBundleId};
    }
    if (platform == "samsung" && targets.samsungStore) {
        return {targets.samsungStore.get(), SamsungGalaxyStoreBundleId};
    }
    // On "android", Google Play is the expected choice and nothing is logged. On "samsung" without
    // a Samsung target, the message is logged and the Google Play target is returned.
    if (platform != "android") {
        Log::InfoFormat(
            "{0} Source platform is {1}, but click targets for this platform were not included. Defaulting "
            "to Google Play Store.",
            logPreamble, platform);
    }
    return {targets.googlePlay.get(), GooglePlayStoreBundleId};
}

}  // namespace Veltrane::CrossPromo::WaterfallSource
