#pragma once

#include "platform/core/TypeOf.h"
#include "sdk/ads/AdImpressionInfo.h"
#include "sdk/business/Purchases.h"

namespace Veltrane::BusinessLogic {

/// Reports advertisements and purchases to the vendors of analytics, attribution and the social network.
class IBusinessLogicService : public virtual ICoreService {
public:
    // Call these only for impressions and purchases that the SDK's own services don't report.
    // TrackCustomPurchase() only records that the player has bought something. It ignores its arguments.
    virtual void TrackCustomAdImpression(const Advertisements::IAdImpressionInfo& adImpressionInfo) = 0;
    virtual void TrackCustomPurchase(double revenue, const std::string& currency,
                                     const std::string& contentId) = 0;
    virtual IPurchaseDataSource* PurchaseStatus() = 0;  ///< null before the service has started

    static void Describe(TypeBuilder<IBusinessLogicService>& type);
};

}  // namespace Veltrane::BusinessLogic
