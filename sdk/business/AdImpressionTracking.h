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

/// Tells the vendors of each paid impression, and of what all of them have earned together whenever that
/// passes a threshold.
class AdImpressionTracking : public std::enable_shared_from_this<AdImpressionTracking> {
public:
    static constexpr const char* LifetimeRevenueKey = "ZQ_LIFETIME_REVENUE";
    static constexpr const char* AdSourceKey = "RAZIR_ad_source";  ///< through whom the player came here

    explicit AdImpressionTracking(const Configuration::BusinessLogicConfigNode& configNode);

    void TrackAdImpression(const Advertisements::IAdImpressionInfo& impressionData);  ///< from any thread
    void UseThresholds(const Configuration::BusinessLogicConfigNode& configNode);     ///< from now on
    void SetConfiguration(const Configuration::BusinessLogicConfigNode& configNode,
                          const Firebase::RemoteValues* config);
    EventHistory& History() { return *eventHistory; }

private:
    /// Who hears of thresholds, by where players came from. Both empty: all.
    struct Sources {
        std::set<std::string> allowed, denied;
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

    // One more event, at a revenue that remote values choose
    bool dynamicAdRevenueFacebook = false, dynamicAdRevenueMmp = false;
    double dynamicAdRevenueThreshold = 0.05;
    bool dynamicAdRevenueReached;

    // Held, for impressions come on threads that know nothing of the SDK's end
    std::shared_ptr<Firebase::IFirebaseService> firebaseService;
    std::shared_ptr<Attribution::IAttributionService> attributionService;
    std::shared_ptr<Facebook::IFacebookService> facebookService;
};

}  // namespace Veltrane::BusinessLogic
