#pragma once

#include <functional>
#include <memory>
#include <string>

#include "sdk/business/BusinessLogicConfigNode.h"

namespace Veltrane::BusinessLogic {

/// The total revenue of this installation, in US dollars. It is saved in the device's storage.
class LifetimeRevenue {
public:
    explicit LifetimeRevenue(std::string prefsKey);

    double Revenue() const { return lifetimeRevenue; }
    void Increase(double revenue);

private:
    std::string prefsKey;
    double lifetimeRevenue = 0;
};

/// Finds out which thresholds the revenue has newly passed. Skips thresholds that were passed before this
/// object was created.
class ThresholdCalculator {
public:
    using Configuration = Configuration::ThresholdCalculatorConfiguration;

    ThresholdCalculator(Configuration configuration, std::shared_ptr<LifetimeRevenue> lifetimeRevenue);

    void UpdateConfiguration(Configuration configuration);
    void EnableEvents() { configuration.eventsEnabled = true; }
    /// Calls `passed` for each threshold that the revenue has passed since the last call, in the order of the
    /// list. Thresholds that the revenue passes while events are disabled are never reported.
    void CalculateThreshold(const std::function<void(float threshold)>& passed);

private:
    void CalculateActualThreshold();
    bool IsReached(size_t index) const;

    Configuration configuration;
    std::shared_ptr<LifetimeRevenue> lifetimeRevenue;
    size_t actualThresholdIndex = 0;  ///< index of the last threshold that was passed
};

}  // namespace Veltrane::BusinessLogic
