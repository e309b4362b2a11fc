#pragma once

#include "sdk/crosspromo/WaterfallEntry.h"

namespace Veltrane::CrossPromo {

/// An advertisement in a queue. Its creatives take turns.
class AdData : public Campaign {
public:
    static constexpr const char* AssetIdParam = "af_ad_id";
    static constexpr const char* AssetUnitFormatParam = "af_ad";

    static std::shared_ptr<AdData> FromWaterfallEntry(const WaterfallEntry& entry);

    std::string internalIdentifier;  ///< the promoted app's package
    std::string name;
    size_t ContentIndex = 0;
    std::vector<std::string> impressionUrlsRaw, clickUrlsRaw;  ///< with macros

    const Content* CurrentContent() const;  ///< none when there is nothing to show
    void RotateContent();

    std::string remoteHostAssetUrl() const;
    std::string localHostAssetUrl() const;
    std::string remoteContentAssetUrl() const;
    std::string localContentAssetUrl() const;
    bool HostAssetReady() const;
    bool ContentAssetReady() const;
    bool HasFiles() const { return ContentAssetReady() && HostAssetReady(); }
    bool IsSplit() const;
    bool IsMoreGames() const;

    /// "&af_ad_id=…&af_ad=…" of the current video, or nothing.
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
