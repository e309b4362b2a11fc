#pragma once

#include <functional>
#include <memory>
#include <string>

#include "sdk/business/BusinessLogicConfigNode.h"

namespace Veltrane::BusinessLogic {

/// What this installation has earned so far, in US dollars. Kept in the device's store.
class LifetimeRevenue {
public:
    explicit LifetimeRevenue(std::string prefsKey);

    double Revenue() const { return lifetimeRevenue; }
    void Increase(double revenue);

private:
    std::string prefsKey;
    double lifetimeRevenue = 0;
};

/// Tells once of each threshold that the revenue passes. Those that it had passed before are known.
class ThresholdCalculator {
public:
    using Configuration = Configuration::ThresholdCalculatorConfiguration;

    ThresholdCalculator(Configuration configuration, std::shared_ptr<LifetimeRevenue> lifetimeRevenue);

    void UpdateConfiguration(Configuration configuration);
    void EnableEvents() { configuration.eventsEnabled = true; }
    /// In the order of the list. While events are off thresholds pass unheard, for good.
    void CalculateThreshold(const std::function<void(float threshold)>& passed);

private:
    void CalculateActualThreshold();
    bool IsReached(size_t index) const;

    Configuration configuration;
    std::shared_ptr<LifetimeRevenue> lifetimeRevenue;
    size_t actualThresholdIndex = 0;
};

}  // namespace Veltrane::BusinessLogic
