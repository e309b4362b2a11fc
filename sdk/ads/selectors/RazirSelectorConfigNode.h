#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Advertisements::Configuration {

enum class CrossPromoAdMode : int32_t { Disabled = 0, NoFillOnly = 1, Interval = 2 };
void DescribeType(TypeBuilder<CrossPromoAdMode>& type);

/// Settings of one ad unit: how often advertisements for our own games (cross-promotion) replace paid ones.
struct RazirSelectorAdUnitConfig {
    /// Special values of cpAdInterval. FallbackOnly: cross-promotion never comes first. Never:
    /// cross-promotion is switched off.
    static constexpr int32_t FallbackOnly = 0, Never = -1;
    static void Describe(TypeBuilder<RazirSelectorAdUnitConfig>& type);

    int32_t mediationTimeout = 15000;  ///< milliseconds that one provider may take to prepare
    int32_t retryCount = 3;
    /// Number of paid impressions after which cross-promotion comes first. With a value below -1,
    /// cross-promotion always comes first.
    int32_t cpAdInterval = FallbackOnly;
    /// Number of cross-promotion impressions after which it no longer comes first. Below 1: no limit.
    int32_t crossPromoMaxNumber = 0;
    /// US dollars for 1000 impressions. Cross-promotion replaces paid advertisements that would earn less.
    double revenueThreshold = 0;
    CrossPromoAdMode crossPromoAdMode = CrossPromoAdMode::NoFillOnly;  ///< not used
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
    int32_t waitBeforeRetry = 100;  ///< milliseconds to wait before the next attempt if no provider got ready

    /// The settings of an ad unit, or null. `resultType` identifies it, for example IRewardedAdResult. Only
    /// interstitials, rewarded videos and banners have settings.
    std::shared_ptr<RazirSelectorAdUnitConfig> RecordOf(const Type& resultType) const;
};

}  // namespace Veltrane::Advertisements::Configuration
