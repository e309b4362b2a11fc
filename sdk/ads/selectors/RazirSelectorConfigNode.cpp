/*
 * Describes the selector's settings to the type system and finds the settings that belong to one
 * ad unit. The describing functions list enum values and members, and the registration function
 * adds the three types under their full names. At run time, RecordOf() leads from an ad unit's
 * result interface to its record in the node.
 */
#include "sdk/ads/selectors/RazirSelectorConfigNode.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/ads/AdResult.h"

namespace Veltrane::Advertisements::Configuration {

void DescribeType(TypeBuilder<CrossPromoAdMode>& type) {
    type.Row("Disabled", CrossPromoAdMode::Disabled)
        .Row("NoFillOnly", CrossPromoAdMode::NoFillOnly)
        .Row("Interval", CrossPromoAdMode::Interval);
}

void RazirSelectorAdUnitConfig::Describe(TypeBuilder<RazirSelectorAdUnitConfig>& type) {
    using Record = RazirSelectorAdUnitConfig;
    type.Field<&Record::mediationTimeout>()
        .Field<&Record::retryCount>()
        .Field<&Record::cpAdInterval>()
        .Field<&Record::crossPromoMaxNumber>()
        .Field<&Record::revenueThreshold>()
        .Field<&Record::crossPromoAdMode>();
}

void RazirSelectorConfigNode::Describe(TypeBuilder<RazirSelectorConfigNode>& type) {
    using Node = RazirSelectorConfigNode;
    type.Field<&Node::importFirebaseConfig>()
        .Field<&Node::firebaseConfigWaitTimeoutMs>()
        .Field<&Node::interstitialConfiguration>()
        .Field<&Node::rewardedVideoConfiguration>()
        .Field<&Node::bannerConfiguration>()
        .Field<&Node::waitBeforeRetry>();
}

// Types are compared by address, so this relies on TypeOf() giving one object for each type. Only
// the interface itself matches, not a class that implements it. Null also comes back for a known
// ad unit whose record was not set. The caller shares the record with the node, so both see a
// change to it.
std::shared_ptr<RazirSelectorAdUnitConfig> RazirSelectorConfigNode::RecordOf(const Type& resultType) const {
    if (&resultType == &TypeOf<IInterstitialAdResult>()) return interstitialConfiguration;
    if (&resultType == &TypeOf<IRewardedAdResult>()) return rewardedVideoConfiguration;
    if (&resultType == &TypeOf<IBannerAdResult>()) return bannerConfiguration;
    return nullptr;
}

void RegisterRazirSelectorConfigNode(TypeRegistry& types) {
    types.Add<CrossPromoAdMode>("Veltrane.Advertisements.Configuration.CrossPromoAdMode");
    types.Add<RazirSelectorAdUnitConfig>("Veltrane.Advertisements.Configuration.RazirSelectorAdUnitConfig");
    types.Add<RazirSelectorConfigNode>("Veltrane.Advertisements.Configuration.RazirSelectorConfigNode");
}

}  // namespace Veltrane::Advertisements::Configuration
