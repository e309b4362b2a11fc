#pragma once

#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::BusinessLogic::Configuration {

/// Thresholds of the total revenue of an installation. A vendor gets an event when the revenue passes one.
struct ThresholdCalculatorConfiguration {
    std::vector<float> thresholds;  ///< US dollars
    bool eventsEnabled = true;

    /// Sorts the thresholds and makes sure that the first one is 0, because ThresholdCalculator never reports
    /// the first one. Returns true if anything changed.
    bool Validate();

    static void Describe(TypeBuilder<ThresholdCalculatorConfiguration>& type);
};

/// Chooses the events about advertisements and purchases that vendors get. In the names, "mmp" is the vendor
/// of the attribution service (mobile measurement partner).
class BusinessLogicConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "businessLogic";
    std::string_view Key() const override { return ConfigKey; }
    bool Validate() override;

    bool importFirebaseConfig = true;  ///< if set, remote values override these settings

    // Which vendors get an event for each click on an advertisement ("clicked"), and an event when the total
    // ad revenue reaches a threshold that remote values can set ("dynamic")
    bool facebookMediationClickedEvents = false;
    bool mmpMediationClickedEvents = false;
    bool useDynamicRevenueFb = false;
    bool useDynamicRevenueMmp = false;
    bool facebookCrossPromotionClickedEvents = false;
    bool mmpCrossPromotionClickedEvents = false;

    ThresholdCalculatorConfiguration firebaseAdRevenueThresholds{{0, 0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 1, 2},
                                                                 true};
    ThresholdCalculatorConfiguration mmpAdRevenueThresholds{{0, 0.3f, 0.4f, 0.5f, 0.7f, 1, 2}, false};
    ThresholdCalculatorConfiguration facebookAdRevenueThresholds{
        {0,    0.1f, 0.2f, 0.3f, 0.4f, 0.5f, 0.6f, 0.7f, 0.8f, 0.9f, 1,
         1.5f, 2,    2.5f, 3,    3.5f, 4,    4.5f, 5,    10,   20,   50},
        true};
    ThresholdCalculatorConfiguration mmpIapRevenueThresholds{{0}, false};
    ThresholdCalculatorConfiguration facebookIapRevenueThresholds{{0}, false};
    bool debugMode = false;

    static void Describe(TypeBuilder<BusinessLogicConfigNode>& type);
};

}  // namespace Veltrane::BusinessLogic::Configuration
