#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Advertisements::Mediation {

/// Whether an advertising network's adapter is built into the program. Only build tools use this.
struct AdapterUseChoice {
    static void Describe(TypeBuilder<AdapterUseChoice>& type);
    std::string adapterName;
    bool use = true;
    bool isRequired = false;
    bool isDefault = false;
};

/// A group of users whose advertisements earn about the same. When an advertisement has been loaded, its
/// revenue decides the user's segment, and the mediation library is told the segment's name. The thresholds
/// are the highest revenue in the segment, in US dollars for 1000 impressions.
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
    static std::shared_ptr<MediationConfigNode> Current();  ///< the current configuration
    std::string_view Key() const override { return ConfigKey; }

    /// The segment for an advertisement with this revenue, in US dollars for 1000 impressions. Null if the
    /// revenue is above all thresholds. `dynamicSegments` may be in any order.
    const DynamicSegment* SegmentFor(double revenueOfThousand) const;

    std::vector<AdapterUseChoice> appleAdapters;
    std::vector<AdapterUseChoice> androidAdapters;
    std::string appKey = "invalid";
    std::string adMobAppId = "invalid";
    /// The user's segment when the mediation library starts. Later, the revenue of loaded advertisements can
    /// change it, see DynamicSegment.
    std::string segmentName = "istestwithbid";
    bool enableTestSuite = true;
    bool enableMediationLogs = false;
    std::string serviceId = "9dchbL797";  ///< the mediation library's id in the consent service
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
