#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// What the campaign server tells of a file.
struct AssetInfo {
    static void Describe(TypeBuilder<AssetInfo>& type);

    std::string adUnitFormat, assetId, originalName, size;
    bool isSplitScreen = false;  ///< a page that promotes two games
    bool isMoreGames = false;    ///< a page that promotes several
};

/// A file of a content. All who show the content share it, so they all see when it has arrived.
struct Asset {
    static void Describe(TypeBuilder<Asset>& type);

    std::string LocalUri;  ///< path of the downloaded copy; empty until it is there
    std::string RemoteUri;
    std::shared_ptr<CrossPromo::AssetInfo> AssetInfo;  ///< or none

    /// Nothing is missing: it has arrived, or there is nothing to fetch.
    bool IsReady() const { return RemoteUri.empty() || !LocalUri.empty(); }
};
using AssetPtr = std::shared_ptr<Asset>;

/// One creative of an advertisement: a page, a video (which may be a picture), or a page that shows one.
class Content {
public:
    static constexpr std::string_view HtmlAssetKey = "Html", VideoAssetKey = "video";
    static void Describe(TypeBuilder<Content>& type);

    Content() = default;
    Content(AssetPtr htmlAsset, AssetPtr videoAsset);  ///< either may be none

    OrderedMap<std::string, AssetPtr> Assets;

    AssetPtr HtmlAsset() const { return Find(HtmlAssetKey); }
    AssetPtr VideoAsset() const { return Find(VideoAssetKey); }
    bool IsSplitAd() const;
    bool IsMoreGames() const;
    bool IsValid() const;  ///< can be shown once its files are there
    OrderedMap<std::string, std::string> RemoteAssets() const;

private:
    AssetPtr Find(std::string_view key) const;
};

}  // namespace Veltrane::CrossPromo
