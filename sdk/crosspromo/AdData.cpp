#include "sdk/crosspromo/AdData.h"

#include "platform/core/Text.h"

namespace Veltrane::CrossPromo {
namespace {

constexpr const char* DefaultStore = "com.android.vending";

AssetPtr AssetAt(const std::string& address) {
    auto asset = std::make_shared<Asset>();
    asset->RemoteUri = address;
    return asset;
}

std::string RemoteUriOf(const AssetPtr& asset) { return asset ? asset->RemoteUri : ""; }
std::string LocalUriOf(const AssetPtr& asset) { return asset ? asset->LocalUri : ""; }

}  // namespace

AdDataPtr AdData::FromWaterfallEntry(const WaterfallEntry& entry) {
    auto ad = std::make_shared<AdData>();
    static_cast<Campaign&>(*ad) = entry;
    ad->internalIdentifier = entry.internalId;
    ad->name = entry.displayName;
    ad->impressionUrlsRaw = entry.impressionUrls;
    ad->clickUrlsRaw = entry.clickUrls;
    if (ad->contents.empty() && !(entry.hostAssetUrl.empty() && entry.contentAssetsUrl.empty())) {
        auto video = entry.contentAssetsUrl.Find(Content::VideoAssetKey);
        ad->contents.emplace_back(AssetAt(entry.hostAssetUrl), AssetAt(video ? *video : ""));
    }
    if (ad->vendorBundleId.empty()) ad->vendorBundleId = DefaultStore;
    return ad;
}

const Content* AdData::CurrentContent() const {
    return ContentIndex < contents.size() ? &contents[ContentIndex] : nullptr;
}

void AdData::RotateContent() {
    if (!contents.empty()) ContentIndex = (ContentIndex + 1) % contents.size();
}

AssetPtr AdData::HtmlAsset() const {
    auto content = CurrentContent();
    return content ? content->HtmlAsset() : nullptr;
}
AssetPtr AdData::VideoAsset() const {
    auto content = CurrentContent();
    return content ? content->VideoAsset() : nullptr;
}

std::string AdData::remoteHostAssetUrl() const { return RemoteUriOf(HtmlAsset()); }
std::string AdData::localHostAssetUrl() const { return LocalUriOf(HtmlAsset()); }
std::string AdData::remoteContentAssetUrl() const { return RemoteUriOf(VideoAsset()); }
std::string AdData::localContentAssetUrl() const { return LocalUriOf(VideoAsset()); }

bool AdData::HostAssetReady() const {
    auto asset = HtmlAsset();
    return !asset || asset->IsReady();
}
bool AdData::ContentAssetReady() const {
    auto asset = VideoAsset();
    return !asset || asset->IsReady();
}

bool AdData::IsSplit() const { return CurrentContent() && CurrentContent()->IsSplitAd(); }
bool AdData::IsMoreGames() const { return CurrentContent() && CurrentContent()->IsMoreGames(); }

std::string AdData::AdditionalAssetParams() const {
    auto video = VideoAsset();
    if (!video || !video->AssetInfo) return "";
    return Format("&{0}={1}&{2}={3}", AssetIdParam, video->AssetInfo->assetId, AssetUnitFormatParam,
                  video->AssetInfo->originalName);
}

std::vector<std::string> AdData::WithAssetParams(std::vector<std::string> urls) const {
    auto parameters = AdditionalAssetParams();
    for (auto& url : urls) url += parameters;
    return urls;
}

}  // namespace Veltrane::CrossPromo
