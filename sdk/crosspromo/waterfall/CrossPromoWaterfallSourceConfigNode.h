#pragma once

#include "sdk/config/ConfigNode.h"
#include "sdk/crosspromo/AdUnit.h"

namespace Veltrane::CrossPromo::WaterfallSource {

enum class EmulatedStore : int32_t { GooglePlay = 0, AmazonApps = 1, SamsungGalaxy = 2 };
void DescribeType(TypeBuilder<EmulatedStore>& type);

/// Configuration of CrossPromoWaterfallSource: the campaign server, and the ad units for which it requests
/// campaigns.
class CrossPromoWaterfallSourceConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigNodeKey = "CrossPromoWaterfallSourceConfigNode";
    static constexpr std::string_view ConfigKey = ConfigNodeKey;
    static constexpr const char* ProductionServerUrl = "https://campaigns.quillfen.example";
    static constexpr const char* QueueApiRoute = "/api/runtime/queue";
    static constexpr const char* MoreGamesApiRoute = "/api/runtime/MoreGamesQueue";
    // These two routes are unused.
    static constexpr const char* SkAdNSignatureApiRoute = "api/get-skad-signature";
    static constexpr const char* WhitelistsApiRoute = "api/Whitelists/{productId}";

    static void Describe(TypeBuilder<CrossPromoWaterfallSourceConfigNode>& type);
    /// The current configuration, or one with default values while the SDK has no configuration.
    static std::shared_ptr<CrossPromoWaterfallSourceConfigNode> Current();

    std::string_view Key() const override { return ConfigNodeKey; }

    bool useProductionServer = true;
    std::string customServerUrl;  ///< used if useProductionServer is false
    bool queryForBanners = true;
    bool queryForEmbeddedSquare = true;
    bool queryForInterstitials = true;
    bool queryForRewarded = true;
    bool queryForMoreGames = false;
    bool queryForInteractiveIcons = true;
    // The game ignores these three settings. They are only for the editor.
    bool useDifferentAppIdInEditor = false;
    std::string applicationIdentifier;
    std::string editorIdfa = "11122233-0000-0000-0000-000000000000";

    /// Address of the HTML page that shows the picture of a banner or an icon. Neither can be shown before
    /// this page is downloaded.
    std::string bannerHtmlContainer = "https://assets.quillfen.example/templates/banner-container.html";
    /// If true, development builds on Android behave as if `emulatedTargetStore` had installed them.
    bool emulateTargetStore = false;
    EmulatedStore emulatedTargetStore = EmulatedStore::GooglePlay;

    std::string ServiceUrl() const;
    std::string MoreGamesServiceUrl() const { return ServiceUrl(); }
    std::vector<std::string> GetSupportedAdUnits() const;  ///< the server's names of all units to query
    bool IsQueried(AdUnit unit) const;  ///< false for MoreGames, which has a separate query
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
