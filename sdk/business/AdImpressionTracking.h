#pragma once

#include <memory>
#include <set>
#include <string>

#include "sdk/ads/AdImpressionInfo.h"
#include "sdk/business/EventHistory.h"
#include "sdk/business/ThresholdCalculator.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/IFacebookService.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"
#include "sdk/services/IFirebaseService.h"

namespace Veltrane::BusinessLogic {

/// Reports each paid ad impression to the vendors, and each threshold that the total ad revenue of this
/// installation passes.
class AdImpressionTracking : public std::enable_shared_from_this<AdImpressionTracking> {
public:
    static constexpr const char* LifetimeRevenueKey = "ZQ_LIFETIME_REVENUE";
    /// Storage key of the name of the advertising network that brought the player here.
    static constexpr const char* AdSourceKey = "RAZIR_ad_source";

    explicit AdImpressionTracking(const Configuration::BusinessLogicConfigNode& configNode);

    /// Any thread may call this.
    void TrackAdImpression(const Advertisements::IAdImpressionInfo& impressionData);
    /// Replaces the thresholds by those of the configuration.
    void UseThresholds(const Configuration::BusinessLogicConfigNode& configNode);
    /// `config` contains the values of the remote configuration, or is null if none are available.
    void SetConfiguration(const Configuration::BusinessLogicConfigNode& configNode,
                          const Firebase::RemoteValues* config);
    EventHistory& History() { return *eventHistory; }

private:
    /// Names of advertising networks. A threshold is reported only if Allow() returns true for the network
    /// that brought the player here. If `allowed` is empty, all networks are allowed except those in
    /// `denied`.
    struct Sources {
        std::set<std::string> allowed, denied;
        /// Checks the network that brought the player here. `test` is only a name for this check in the log.
        bool Allow(std::string_view test) const;
    };

    void TrackRevenue(double revenue);
    void OnFirebaseThreshold(float threshold);
    void OnMmpThreshold(float threshold);
    void OnFacebookThreshold(float threshold);
    void SendDynamicAdRevenueEvent();
    void PrepareDynamicAdRevenue(const Firebase::RemoteValues& config);

    std::shared_ptr<EventHistory> eventHistory;
    std::shared_ptr<LifetimeRevenue> lifetimeRevenue;
    ThresholdCalculator firebaseThresholds, mmpThresholds, facebookThresholds;
    Sources mmpSources, facebookSources;

    // An event that is sent once, when the total ad revenue reaches a threshold. Remote values can set the
    // threshold and choose who gets the event: Facebook, the attribution vendor ("mmp") or both.
    bool dynamicAdRevenueFacebook = false, dynamicAdRevenueMmp = false;
    double dynamicAdRevenueThreshold = 0.05;  ///< US dollars
    bool dynamicAdRevenueReached;

    // Shared pointers, because other threads may report impressions while the SDK ends
    std::shared_ptr<Firebase::IFirebaseService> firebaseService;
    std::shared_ptr<Attribution::IAttributionService> attributionService;
    std::shared_ptr<Facebook::IFacebookService> facebookService;
};

}  // namespace Veltrane::BusinessLogic
