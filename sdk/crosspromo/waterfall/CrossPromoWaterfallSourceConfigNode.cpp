/*
 * Exposes the settings of the campaign source to the type registry and answers from them which
 * server to contact and which ad units to request. Current() supplies the node, and the other
 * methods read its fields without changing them. GetSupportedAdUnits() filters its candidates
 * through IsQueried(), so the list and the check for a single unit follow the same switches.
 */
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceConfigNode.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceUtils.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo::WaterfallSource {

using Node = CrossPromoWaterfallSourceConfigNode;

// A further store needs a row here and also a case in GetPlatformID(), which throws for a value it
// doesn't know.
void DescribeType(TypeBuilder<EmulatedStore>& type) {
    type.Row("GooglePlay", EmulatedStore::GooglePlay)
        .Row("AmazonApps", EmulatedStore::AmazonApps)
        .Row("SamsungGalaxy", EmulatedStore::SamsungGalaxy);
}

void Node::Describe(TypeBuilder<Node>& type) {
    type.Field<&Node::useProductionServer>()
        .Field<&Node::customServerUrl>()
        .Field<&Node::queryForBanners>()
        .Field<&Node::queryForEmbeddedSquare>()
        .Field<&Node::queryForInterstitials>()
        .Field<&Node::queryForRewarded>()
        .Field<&Node::queryForMoreGames>()
        .Field<&Node::queryForInteractiveIcons>()
        .Field<&Node::useDifferentAppIdInEditor>()
        .Field<&Node::applicationIdentifier>()
        .Field<&Node::editorIdfa>()
        .Field<&Node::bannerHtmlContainer>()
        .Field<&Node::emulateTargetStore>()
        .Field<&Node::emulatedTargetStore>();
}

// Without an SDK configuration, each call makes a new node, so a change to that node isn't seen by
// the next caller.
std::shared_ptr<Node> Node::Current() {
    return Core::Config ? Core::Config->GetConfigNode<Node>() : std::make_shared<Node>();
}

// The production switch wins even if a custom address is set. The result is never empty: with the
// switch off and no custom address, it is still the production address.
std::string Node::ServiceUrl() const {
    if (useProductionServer) return ProductionServerUrl;
    if (!customServerUrl.empty()) return customServerUrl;
    Log::Warning("Custom server url is empty. Will use production server url instead.");
    return ProductionServerUrl;
}

bool Node::IsQueried(AdUnit unit) const {
    switch (unit) {
        case AdUnit::Banner:
            return queryForBanners;
        case AdUnit::EmbeddedSquare:
            return queryForEmbeddedSquare;
        case AdUnit::Rewarded:
            return queryForRewarded;
        case AdUnit::Interstitial:
            return queryForInterstitials;
        case AdUnit::InteractiveIcon:
            return queryForInteractiveIcons;
        // `queryForMoreGames` has no influence on this result.
        case AdUnit::MoreGames:
            return false;  // MoreGamesWaterfallSource requests this page
    }
    return false;
}

std::vector<std::string> Node::GetSupportedAdUnits() const {
    std::vector<std::string> units;
    // The order here is the order of the names in the result. If only banners and rewarded are
    // switched on, the result is {"banner", "rewarded"}; if all are off, it is empty.
    for (auto unit : {AdUnit::Banner, AdUnit::EmbeddedSquare, AdUnit::Rewarded, AdUnit::Interstitial,
                      AdUnit::InteractiveIcon}) {
        if (IsQueried(unit)) units.push_back(CrossPromoWaterfallSourceUtils::GetAdUnitTypeString(unit));
    }
    return units;
}

void RegisterWaterfallSourceConfigNode(TypeRegistry& types) {
    types.Add<Node>("Veltrane.CrossPromo.WaterfallSource.CrossPromoWaterfallSourceConfigNode");
}

}  // namespace Veltrane::CrossPromo::WaterfallSource
