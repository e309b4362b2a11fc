#pragma once

#include <memory>
#include <vector>

#include "sdk/ads/IAdvertisementsService.h"
#include "sdk/business/AdImpressionTracking.h"
#include "sdk/business/BasicAnalyticsTracking.h"
#include "sdk/business/IBusinessLogicService.h"
#include "sdk/business/IapRevenueTracking.h"

namespace Veltrane::BusinessLogic {

/// Passes events of the services for advertisements, purchases and attribution to three trackers, which
/// report them to the vendors. Also passes changes of the configuration to the trackers.
class BusinessLogicService : public CoreService, public IBusinessLogicService {
public:
    void TrackCustomAdImpression(const Advertisements::IAdImpressionInfo& adImpressionInfo) override;
    void TrackCustomPurchase(double revenue, const std::string& currency,
                             const std::string& contentId) override;
    IPurchaseDataSource* PurchaseStatus() override { return iapRevenueTracking.get(); }

    // For the testers' overlay; null before the service has started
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

    /// The configuration node that the whole SDK shares. Used here only to notice configuration patches.
    std::shared_ptr<Configuration::BusinessLogicConfigNode> sharedNode;
    std::shared_ptr<Configuration::BusinessLogicConfigNode> configNode;  ///< a copy with corrected values
    std::unique_ptr<IapRevenueTracking> iapRevenueTracking;
    std::shared_ptr<AdImpressionTracking> adImpressionTracking;
    std::unique_ptr<BasicAnalyticsTracking> analyticsTracking;
    std::vector<ScopedConnection> connections;
    /// Exists while the service runs. Callbacks of a fetch check it and do nothing after the service has
    /// stopped.
    std::shared_ptr<int> running;
};

}  // namespace Veltrane::BusinessLogic
