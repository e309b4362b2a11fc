/*
 * Describes the mediation settings to the type registry and picks the user segment that fits an
 * advertisement's revenue. Providers get the settings from Current() when they are initialized and
 * keep them. They call SegmentFor() when an advertisement has been loaded.
 */
#include "sdk/ads/mediation/MediationConfigNode.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/util/Platform.h"

namespace Veltrane::Advertisements::Mediation {

void AdapterUseChoice::Describe(TypeBuilder<AdapterUseChoice>& type) {
    type.Field<&AdapterUseChoice::adapterName>()
        .Field<&AdapterUseChoice::use>()
        .Field<&AdapterUseChoice::isRequired>()
        .Field<&AdapterUseChoice::isDefault>();
}

void DynamicSegment::Describe(TypeBuilder<DynamicSegment>& type) {
    type.Field<&DynamicSegment::segmentName>()
        .Field<&DynamicSegment::appleThreshold>()
        .Field<&DynamicSegment::androidThreshold>();
}

void MediationConfigNode::Describe(TypeBuilder<MediationConfigNode>& type) {
    using Node = MediationConfigNode;
    type.Field<&Node::appleAdapters>()
        .Field<&Node::androidAdapters>()
        .Field<&Node::appKey>()
        .Field<&Node::adMobAppId>()
        .Field<&Node::segmentName>()
        .Field<&Node::enableTestSuite>()
        .Field<&Node::enableMediationLogs>()
        .Field<&Node::serviceId>()
        .Field<&Node::shouldTrackNetworkState>()
        .Field<&Node::automaticRewardedLoading>()
        .Field<&Node::interstitialDynamicSegmentation>()
        .Field<&Node::rewardedDynamicSegmentation>()
        .Field<&Node::dynamicSegments>();
}

std::shared_ptr<MediationConfigNode> MediationConfigNode::Current() {
    // While there is no configuration, each call returns a new node with the default values, so a
    // change to one isn't seen in the next.
    return Core::Config ? Core::Config->GetConfigNode<MediationConfigNode>()
                        : std::make_shared<MediationConfigNode>();
}

/// Checks the segments from the highest threshold to the lowest. It sorts a copy of the list, because
/// configuration patches refer to segments by their index.
const DynamicSegment* MediationConfigNode::SegmentFor(double revenueOfThousand) const {
    std::vector<const DynamicSegment*> sorted;
    // The pointers refer to the node's own elements, so the returned segment is valid only until
    // dynamicSegments changes or the node is destroyed.
    for (auto& segment : dynamicSegments) sorted.push_back(&segment);
    // Stable, so segments with equal thresholds keep their configured order. If the revenue fits
    // both, the later one replaces the earlier one in the loop.
    std::ranges::stable_sort(sorted, std::greater(), &DynamicSegment::appleThreshold);
    auto isAndroid = Platform::Current() == Platform::Android;
    const DynamicSegment* last = nullptr;
    for (auto segment : sorted) {
        // A threshold equal to the revenue still counts. With the default list and a revenue of
        // 80, on Android 300, 150 and 90 pass and 60 ends the loop, which gives HighValuable.
        // Elsewhere 300 and 130 pass and 70 ends it, which gives HigherValuable.
        if ((isAndroid ? segment->androidThreshold : segment->appleThreshold) < revenueOfThousand) break;
        last = segment;
    }
    return last;
}

void RegisterMediationConfigNode(TypeRegistry& types) {
    types.Add<AdapterUseChoice>("Veltrane.Advertisements.Mediation.AdapterUseChoice");
    types.Add<DynamicSegment>("Veltrane.Advertisements.Mediation.DynamicSegment");
    types.Add<MediationConfigNode>("Veltrane.Advertisements.Mediation.MediationConfigNode");
}

}  // namespace Veltrane::Advertisements::Mediation
