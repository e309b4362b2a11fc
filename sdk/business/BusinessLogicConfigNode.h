#pragma once

#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::BusinessLogic::Configuration {

/// Which lifetime revenues are told to somebody, in US dollars.
struct ThresholdCalculatorConfiguration {
    std::vector<float> thresholds;
    bool eventsEnabled = true;

    bool Validate();  ///< in order, and 0 first; whether that changed anything

    static void Describe(TypeBuilder<ThresholdCalculatorConfiguration>& type);
};

class BusinessLogicConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "businessLogic";
    std::string_view Key() const override { return ConfigKey; }
    bool Validate() override;

    bool importFirebaseConfig = true;  ///< remote values change all this

    // Who hears of clicks and of one revenue that remote values choose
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
