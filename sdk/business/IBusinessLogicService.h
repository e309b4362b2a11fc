#pragma once

#include "platform/core/TypeOf.h"
#include "sdk/ads/AdImpressionInfo.h"
#include "sdk/business/Purchases.h"

namespace Veltrane::BusinessLogic {

/// Turns what advertisements and purchases report into events for the vendors.
class IBusinessLogicService : public virtual ICoreService {
public:
    // What came by other ways than the services for advertisements and purchases
    virtual void TrackCustomAdImpression(const Advertisements::IAdImpressionInfo& adImpressionInfo) = 0;
    virtual void TrackCustomPurchase(double revenue, const std::string& currency,
                                     const std::string& contentId) = 0;
    virtual IPurchaseDataSource* PurchaseStatus() = 0;  ///< none before the start

    static void Describe(TypeBuilder<IBusinessLogicService>& type);
};

}  // namespace Veltrane::BusinessLogic
