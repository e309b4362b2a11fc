#pragma once

#include "sdk/crosspromo/WaterfallEntry.h"

namespace Veltrane::CrossPromo {

/// An advertisement in a queue. If it has several creatives (`contents`), they are shown in turn.
class AdData : public Campaign {
public:
    static constexpr const char* AssetIdParam = "af_ad_id";
    static constexpr const char* AssetUnitFormatParam = "af_ad";

    static std::shared_ptr<AdData> FromWaterfallEntry(const WaterfallEntry& entry);

    std::string internalIdentifier;  ///< package name of the promoted app
    std::string name;
    size_t ContentIndex = 0;
    /// Tracking links with macros like "{REGION}", which TrackingEvents replaces.
    std::vector<std::string> impressionUrlsRaw, clickUrlsRaw;

    const Content* CurrentContent() const;  ///< null if there are no creatives
    void RotateContent();

    // Files of the current creative: the "host asset" is its HTML page, the "content asset" its video or
    // picture. A local URL is a path and is empty until the file is downloaded. A file that the creative
    // doesn't have counts as ready.
    std::string remoteHostAssetUrl() const;
    std::string localHostAssetUrl() const;
    std::string remoteContentAssetUrl() const;
    std::string localContentAssetUrl() const;
    bool HostAssetReady() const;
    bool ContentAssetReady() const;
    bool HasFiles() const { return ContentAssetReady() && HostAssetReady(); }
    bool IsSplit() const;
    bool IsMoreGames() const;

    /// Link parameters that identify the current video: "&af_ad_id=…&af_ad=…". Empty if the server has sent
    /// no AssetInfo for it.
    std::string AdditionalAssetParams() const;
    std::vector<std::string> ClickUrls() const { return WithAssetParams(clickUrlsRaw); }
    std::vector<std::string> ImpressionUrls() const { return WithAssetParams(impressionUrlsRaw); }

private:
    AssetPtr HtmlAsset() const;
    AssetPtr VideoAsset() const;
    std::vector<std::string> WithAssetParams(std::vector<std::string> urls) const;
};
using AdDataPtr = std::shared_ptr<AdData>;

}  // namespace Veltrane::CrossPromo
