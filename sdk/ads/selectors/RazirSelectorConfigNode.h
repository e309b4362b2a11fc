#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Advertisements::Configuration {

enum class CrossPromoAdMode : int32_t { Disabled = 0, NoFillOnly = 1, Interval = 2 };
void DescribeType(TypeBuilder<CrossPromoAdMode>& type);

/// How often our own games take the place of paid advertisements of one kind.
struct RazirSelectorAdUnitConfig {
    static constexpr int32_t FallbackOnly = 0, Never = -1;  ///< as intervals
    static void Describe(TypeBuilder<RazirSelectorAdUnitConfig>& type);

    int32_t mediationTimeout = 15000;  ///< ms, for one provider to prepare
    int32_t retryCount = 3;
    int32_t cpAdInterval = FallbackOnly;  ///< paid impressions until ours goes first; below -1: always first
    int32_t crossPromoMaxNumber = 0;      ///< of ours that go first; below 1: no limit
    double revenueThreshold = 0;          ///< of 1000 impressions, below which ours goes first; 0: none
    CrossPromoAdMode crossPromoAdMode = CrossPromoAdMode::NoFillOnly;  ///< only kept
};

class RazirSelectorConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "RazirSelectorConfigNode";
    static void Describe(TypeBuilder<RazirSelectorConfigNode>& type);
    std::string_view Key() const override { return ConfigKey; }

    bool importFirebaseConfig = true;
    int32_t firebaseConfigWaitTimeoutMs = 10000;
    std::shared_ptr<RazirSelectorAdUnitConfig> interstitialConfiguration;
    std::shared_ptr<RazirSelectorAdUnitConfig> rewardedVideoConfiguration;
    std::shared_ptr<RazirSelectorAdUnitConfig> bannerConfiguration;
    int32_t waitBeforeRetry = 100;  ///< ms, after nobody got ready

    /// Of the unit; none for units that have none.
    std::shared_ptr<RazirSelectorAdUnitConfig> RecordOf(const Type& resultType) const;
};

}  // namespace Veltrane::Advertisements::Configuration
