#pragma once

#include <memory>
#include <vector>

#include "sdk/ads/IAdvertisementsService.h"
#include "sdk/business/AdImpressionTracking.h"
#include "sdk/business/BasicAnalyticsTracking.h"
#include "sdk/business/IBusinessLogicService.h"
#include "sdk/business/IapRevenueTracking.h"

namespace Veltrane::BusinessLogic {

/// Listens to all who report something, and keeps the three trackers configured.
class BusinessLogicService : public CoreService, public IBusinessLogicService {
public:
    void TrackCustomAdImpression(const Advertisements::IAdImpressionInfo& adImpressionInfo) override;
    void TrackCustomPurchase(double revenue, const std::string& currency,
                             const std::string& contentId) override;
    IPurchaseDataSource* PurchaseStatus() override { return iapRevenueTracking.get(); }

    // For testers; none before the start
    AdImpressionTracking* Impressions() { return adImpressionTracking.get(); }
    BasicAnalyticsTracking* Analytics() { return analyticsTracking.get(); }
    IapRevenueTracking* Purchases() { return iapRevenueTracking.get(); }

    static void Describe(TypeBuilder<BusinessLogicService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    void ReadConfiguration();
    void BindRemoteValues();
    void ApplyPatch();
    void ApplyKnownValues();
    void BindPurchases();
    void BindAttribution();
    void BindAdvertisements();
    void BindBillboards();
    template <class Controller>
    void BindFullscreen(Controller* controller, const char* adType, const char* name);
    template <class Controller>
    void TrackClick(Controller& controller, const char* name);
    void ApplyConfiguration(const Firebase::RemoteValues* remoteConfig);
    void Keep(Connection connection) { connections.emplace_back(connection); }

    std::shared_ptr<Configuration::BusinessLogicConfigNode> sharedNode;  ///< tells of patches
    std::shared_ptr<Configuration::BusinessLogicConfigNode> configNode;  ///< as it reads now, and valid
    std::unique_ptr<IapRevenueTracking> iapRevenueTracking;
    std::shared_ptr<AdImpressionTracking> adImpressionTracking;
    std::unique_ptr<BasicAnalyticsTracking> analyticsTracking;
    std::vector<ScopedConnection> connections;
    std::shared_ptr<int> running;  ///< answers of a fetch find none after the end
};

}  // namespace Veltrane::BusinessLogic
