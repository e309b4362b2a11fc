#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::CrossPromo {

/// The campaign server's description of a file.
struct AssetInfo {
    static void Describe(TypeBuilder<AssetInfo>& type);

    std::string adUnitFormat, assetId, originalName, size;
    bool isSplitScreen = false;  ///< a page that promotes two games
    bool isMoreGames = false;    ///< a page that promotes several games
};

/// A file of a creative. Copies of a Content share their assets, so all of them see when a file is
/// downloaded.
struct Asset {
    static void Describe(TypeBuilder<Asset>& type);

    std::string LocalUri;  ///< path of the downloaded file; empty until then
    std::string RemoteUri;
    std::shared_ptr<CrossPromo::AssetInfo> AssetInfo;  ///< may be null

    /// True if the file is downloaded, or if there is none to download.
    bool IsReady() const { return RemoteUri.empty() || !LocalUri.empty(); }
};
using AssetPtr = std::shared_ptr<Asset>;

/// A creative: one version of an advertisement. It is an HTML page, a video, or a page that shows a video. If
/// there is a picture instead of the video, it is stored under VideoAssetKey, too.
class Content {
public:
    static constexpr std::string_view HtmlAssetKey = "Html", VideoAssetKey = "video";
    static void Describe(TypeBuilder<Content>& type);

    Content() = default;
    Content(AssetPtr htmlAsset, AssetPtr videoAsset);  ///< either may be null

    OrderedMap<std::string, AssetPtr> Assets;

    AssetPtr HtmlAsset() const { return Find(HtmlAssetKey); }
    AssetPtr VideoAsset() const { return Find(VideoAssetKey); }
    bool IsSplitAd() const;
    bool IsMoreGames() const;
    bool IsValid() const;  ///< can be shown once its files are downloaded
    /// The files' addresses, with the same keys as in `Assets`.
    OrderedMap<std::string, std::string> RemoteAssets() const;

private:
    AssetPtr Find(std::string_view key) const;
};

}  // namespace Veltrane::CrossPromo
