/*
 * Looks up the files of a creative by key and derives from them what kind of creative it is and
 * whether it can be shown. A missing asset or a missing AssetInfo simply makes the page checks
 * false.
 */
#include "sdk/crosspromo/Content.h"

namespace Veltrane::CrossPromo {
namespace {
bool HasAddress(const AssetPtr& asset) { return asset && !asset->RemoteUri.empty(); }
}  // namespace

Content::Content(AssetPtr htmlAsset, AssetPtr videoAsset) {
    // Both keys are added even if an asset is null, so loops over `Assets` must check for null.
    Assets.Add(std::string(HtmlAssetKey), std::move(htmlAsset));
    Assets.Add(std::string(VideoAssetKey), std::move(videoAsset));
}

AssetPtr Content::Find(std::string_view key) const {
    auto asset = Assets.Find(key);
    return asset ? *asset : nullptr;
}

bool Content::IsSplitAd() const {
    auto html = HtmlAsset();
    return html && html->AssetInfo && html->AssetInfo->isSplitScreen;
}

bool Content::IsMoreGames() const {
    auto html = HtmlAsset();
    return html && html->AssetInfo && html->AssetInfo->isMoreGames;
}

bool Content::IsValid() const {
    auto html = HtmlAsset();
    if (HasAddress(html) && (IsSplitAd() || IsMoreGames())) return true;
    // Without such a special page, a video address is required. A video alone is valid, a page
    // alone isn't, and neither is a video beside a page without an address.
    return HasAddress(VideoAsset()) && (!html || HasAddress(html));
}

OrderedMap<std::string, std::string> Content::RemoteAssets() const {
    OrderedMap<std::string, std::string> addresses;
    for (auto [key, asset] : Assets) addresses.Add(key, asset ? asset->RemoteUri : "");
    return addresses;
}

void AssetInfo::Describe(TypeBuilder<AssetInfo>& type) {
    using Info = AssetInfo;
    type.Field<&Info::adUnitFormat>()
        .Field<&Info::assetId>()
        .Field<&Info::originalName>()
        .Field<&Info::size>()
        .Field<&Info::isSplitScreen>()
        .Field<&Info::isMoreGames>();
}

void Asset::Describe(TypeBuilder<Asset>& type) {
    type.Field<&Asset::LocalUri>().Field<&Asset::RemoteUri>().Field<&Asset::AssetInfo>();
}

void Content::Describe(TypeBuilder<Content>& type) { type.Field<&Content::Assets>(); }

}  // namespace Veltrane::CrossPromo
