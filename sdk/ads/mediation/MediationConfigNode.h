#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Advertisements::Mediation {

/// Whether a network is built in; for the tools that build.
struct AdapterUseChoice {
    static void Describe(TypeBuilder<AdapterUseChoice>& type);
    std::string adapterName;
    bool use = true;
    bool isRequired = false;
    bool isDefault = false;
};

/// The name under which networks see users whose advertisements earn up to so much in 1000 impressions.
struct DynamicSegment {
    static void Describe(TypeBuilder<DynamicSegment>& type);
    std::string segmentName;
    double appleThreshold = 0;
    double androidThreshold = 0;
};

class MediationConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "MedleyConfigNode";
    static void Describe(TypeBuilder<MediationConfigNode>& type);
    static std::shared_ptr<MediationConfigNode> Current();  ///< in force
    std::string_view Key() const override { return ConfigKey; }

    /// For an advertisement that earns so much; none when it earns more than all. They may stand in any
    /// order.
    const DynamicSegment* SegmentFor(double revenueOfThousand) const;

    std::vector<AdapterUseChoice> appleAdapters;
    std::vector<AdapterUseChoice> androidAdapters;
    std::string appKey = "invalid";
    std::string adMobAppId = "invalid";
    std::string segmentName = "istestwithbid";  ///< of the user, until an advertisement tells better
    bool enableTestSuite = true;
    bool enableMediationLogs = false;
    std::string serviceId = "9dchbL797";  ///< the mediation's, for whoever collects consent
    bool shouldTrackNetworkState = true;
    bool automaticRewardedLoading = true;
    bool interstitialDynamicSegmentation = false;
    bool rewardedDynamicSegmentation = false;
    std::vector<DynamicSegment> dynamicSegments{{"HighestValuable", 300, 300}, {"HigherValuable", 130, 150},
                                                {"HighValuable", 70, 90},      {"Valuable", 50, 60},
                                                {"LowValuable", 30, 30},       {"LowerValuable", 20, 20},
                                                {"LowestValuable", 0, 0}};
};

}  // namespace Veltrane::Advertisements::Mediation
