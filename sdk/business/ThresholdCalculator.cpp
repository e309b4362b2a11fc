/*
 * Keeps a saved running total and, for each calculator, a position in its list of thresholds.
 * Creating or reconfiguring a calculator moves the position silently to what the total has already
 * reached; CalculateThreshold() moves it on and reports each step. Call Increase() first, or the
 * new revenue isn't seen.
 */
#include "sdk/business/ThresholdCalculator.h"

#include <array>
#include <charconv>
#include <cmath>

#include "platform/storage/Storage.h"
#include "sdk/util/ParseAmount.h"

namespace Veltrane::BusinessLogic {

LifetimeRevenue::LifetimeRevenue(std::string prefsKey) : prefsKey(std::move(prefsKey)) {
    // A missing or unreadable number counts as 0.
    lifetimeRevenue = Utility::ParseAmount(Storage::Current().GetString(this->prefsKey)).value_or(0);
}

void LifetimeRevenue::Increase(double revenue) {
    if (!std::isfinite(revenue)) return;  // the total would stay infinite or NaN for good
    lifetimeRevenue += revenue;
    std::array<char, 32> digits;  // the shortest text that reads as the same number
    // to_chars() writes no terminating zero, so the text ends at the returned pointer.
    auto end = std::to_chars(digits.data(), digits.data() + digits.size(), lifetimeRevenue).ptr;
    Storage::Current().SetString(prefsKey, std::string_view(digits.data(), end));
}

ThresholdCalculator::ThresholdCalculator(Configuration configuration,
                                         std::shared_ptr<LifetimeRevenue> lifetimeRevenue)
    : configuration(std::move(configuration)), lifetimeRevenue(std::move(lifetimeRevenue)) {
    CalculateActualThreshold();
}

void ThresholdCalculator::UpdateConfiguration(Configuration newConfiguration) {
    configuration = std::move(newConfiguration);
    CalculateActualThreshold();
}

/// A revenue of exactly 0.1 doesn't reach the threshold 0.1f, because that is 0.1000000015 as a double.
bool ThresholdCalculator::IsReached(size_t index) const {
    return index < configuration.thresholds.size() &&
           lifetimeRevenue->Revenue() >= static_cast<double>(configuration.thresholds[index]);
}

void ThresholdCalculator::CalculateActualThreshold() {
    // Stops at the first threshold that isn't reached: with {0, 5, 10} and a revenue of 7 the
    // index becomes 1.
    for (size_t index = 0; IsReached(index); ++index) actualThresholdIndex = index;
}

void ThresholdCalculator::CalculateThreshold(const std::function<void(float threshold)>& passed) {
    // One purchase can pass several thresholds: from 4 to 12 with {0, 5, 10, 20}, 5 and 10 are
    // reported. The search starts after the current index, so the first entry of a list is never
    // reported.
    while (IsReached(actualThresholdIndex + 1)) {
        ++actualThresholdIndex;
        if (configuration.eventsEnabled) passed(configuration.thresholds[actualThresholdIndex]);
    }
}

}  // namespace Veltrane::BusinessLogic
