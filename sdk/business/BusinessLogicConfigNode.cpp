/*
 * Checks and describes the settings for advertisement and purchase events. Validation normalizes
 * each of the five threshold lists in place and reports whether anything was altered. The
 * Describe() methods tell the type registry which fields belong to a configuration, and the
 * register function adds both types under fixed names.
 */
#include "sdk/business/BusinessLogicConfigNode.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"

namespace Veltrane::BusinessLogic::Configuration {

bool ThresholdCalculatorConfiguration::Validate() {
    // Keeps a copy for comparing at the end. {1, 0.5} is sorted to {0.5, 1}, gets a 0 in front and
    // becomes {0, 0.5, 1}, so the result is true. A second call leaves that list alone and returns
    // false. An empty list becomes {0}.
    auto before = thresholds;
    std::ranges::sort(thresholds);
    if (thresholds.empty() || thresholds.front() != 0) thresholds.insert(thresholds.begin(), 0);
    return thresholds != before;
}

bool BusinessLogicConfigNode::Validate() {
    auto isChanged = false;
    for (auto configuration :
         {&firebaseAdRevenueThresholds, &mmpAdRevenueThresholds, &facebookAdRevenueThresholds,
          &mmpIapRevenueThresholds, &facebookIapRevenueThresholds}) {
        // Doesn't stop at the first change, because the remaining lists need correcting too.
        if (configuration->Validate()) isChanged = true;
    }
    // The base class is called first, so its validation runs even if a list has already changed.
    return ConfigNode::Validate() || isChanged;
}

void ThresholdCalculatorConfiguration::Describe(TypeBuilder<ThresholdCalculatorConfiguration>& type) {
    type.Field<&ThresholdCalculatorConfiguration::thresholds>()
        .Field<&ThresholdCalculatorConfiguration::eventsEnabled>();
}

void BusinessLogicConfigNode::Describe(TypeBuilder<BusinessLogicConfigNode>& type) {
    using Node = BusinessLogicConfigNode;
    type.Field<&Node::importFirebaseConfig>()
        .Field<&Node::facebookMediationClickedEvents>()
        .Field<&Node::mmpMediationClickedEvents>()
        .Field<&Node::useDynamicRevenueFb>()
        .Field<&Node::useDynamicRevenueMmp>()
        .Field<&Node::facebookCrossPromotionClickedEvents>()
        .Field<&Node::mmpCrossPromotionClickedEvents>()
        .Field<&Node::firebaseAdRevenueThresholds>()
        .Field<&Node::mmpAdRevenueThresholds>()
        .Field<&Node::facebookAdRevenueThresholds>()
        .Field<&Node::mmpIapRevenueThresholds>()
        .Field<&Node::facebookIapRevenueThresholds>()
        .Field<&Node::debugMode>();
}

void RegisterBusinessLogicConfigNode(TypeRegistry& types) {
    types.Add<ThresholdCalculatorConfiguration>(
        "Veltrane.BusinessLogic.Configuration.ThresholdCalculatorConfiguration");
    types.Add<BusinessLogicConfigNode>("Veltrane.BusinessLogic.Configuration.BusinessLogicConfigNode");
}

}  // namespace Veltrane::BusinessLogic::Configuration
