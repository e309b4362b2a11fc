#pragma once

#include <memory>
#include <string>

#include "sdk/business/EventHistory.h"
#include "sdk/business/Purchases.h"
#include "sdk/business/ThresholdCalculator.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"

namespace Veltrane::BusinessLogic {

/// Reports purchases to the vendors, and each threshold that the total revenue from purchases passes. Main
/// thread only.
class IapRevenueTracking : public IPurchaseDataSource {
public:
    static constexpr const char* LifetimeRevenueKey = "ZQ_LIFETIME_IAP_REVENUE";
    static constexpr const char* PurchaseMadePrefsKey = "VLNWasPurchaseMade";
    static constexpr const char* LastPurchaseTimePrefsKey = "VLNLastPurchaseTime";

    explicit IapRevenueTracking(const Configuration::BusinessLogicConfigNode& configNode);

    bool WasPurchaseMade() const override { return wasPurchaseMade; }
    DateTime LastPurchaseTime() const override { return lastPurchaseTime; }

    void OnPurchaseUpdated(const Purchase& purchase);
    void OnSubscriptionRenewed(const Purchase& purchase);
    /// Records that there was a purchase. Its price isn't added to the total revenue.
    void TrackCustomPurchase();
    /// Replaces the thresholds by those of the configuration.
    void UseThresholds(const Configuration::BusinessLogicConfigNode& configNode);
    /// `remoteConfig` contains the values of the remote configuration, or is null if none are available.
    void SetConfiguration(const Configuration::BusinessLogicConfigNode& configNode,
                          const Firebase::RemoteValues* remoteConfig);
    void ClearPurchaseStatus();
    EventHistory& History() { return *eventHistory; }

private:
    void TrackPurchase(const Purchase& purchase);
    void TrackForSelector();

    std::shared_ptr<EventHistory> eventHistory;
    std::shared_ptr<LifetimeRevenue> lifetimeRevenue;
    ThresholdCalculator mmpThresholds, facebookThresholds;
    bool wasPurchaseMade;
    DateTime lastPurchaseTime;
};

}  // namespace Veltrane::BusinessLogic
