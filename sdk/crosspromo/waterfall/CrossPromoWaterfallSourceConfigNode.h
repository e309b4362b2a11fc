#pragma once

#include "sdk/config/ConfigNode.h"
#include "sdk/crosspromo/AdUnit.h"

namespace Veltrane::CrossPromo::WaterfallSource {

enum class EmulatedStore : int32_t { GooglePlay = 0, AmazonApps = 1, SamsungGalaxy = 2 };
void DescribeType(TypeBuilder<EmulatedStore>& type);

/// Which server is asked for campaigns, and for which units.
class CrossPromoWaterfallSourceConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigNodeKey = "CrossPromoWaterfallSourceConfigNode";
    static constexpr std::string_view ConfigKey = ConfigNodeKey;
    static constexpr const char* ProductionServerUrl = "https://campaigns.quillfen.example";
    static constexpr const char* QueueApiRoute = "/api/runtime/queue";
    static constexpr const char* MoreGamesApiRoute = "/api/runtime/MoreGamesQueue";
    // Nobody asks these two.
    static constexpr const char* SkAdNSignatureApiRoute = "api/get-skad-signature";
    static constexpr const char* WhitelistsApiRoute = "api/Whitelists/{productId}";

    static void Describe(TypeBuilder<CrossPromoWaterfallSourceConfigNode>& type);
    /// The one in force; with its defaults while the SDK has no configuration.
    static std::shared_ptr<CrossPromoWaterfallSourceConfigNode> Current();

    std::string_view Key() const override { return ConfigNodeKey; }

    bool useProductionServer = true;
    std::string customServerUrl;  ///< instead
    bool queryForBanners = true;
    bool queryForEmbeddedSquare = true;
    bool queryForInterstitials = true;
    bool queryForRewarded = true;
    bool queryForMoreGames = false;
    bool queryForInteractiveIcons = true;
    // For tools
    bool useDifferentAppIdInEditor = false;
    std::string applicationIdentifier;
    std::string editorIdfa = "11122233-0000-0000-0000-000000000000";

    /// The page that shows a banner or an icon. None of these is ready without.
    std::string bannerHtmlContainer = "https://assets.quillfen.example/templates/banner-container.html";
    bool emulateTargetStore = false;  ///< in development builds
    EmulatedStore emulatedTargetStore = EmulatedStore::GooglePlay;

    std::string ServiceUrl() const;
    std::string MoreGamesServiceUrl() const { return ServiceUrl(); }
    std::vector<std::string> GetSupportedAdUnits() const;  ///< as queries name them
    bool IsQueried(AdUnit unit) const;
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
