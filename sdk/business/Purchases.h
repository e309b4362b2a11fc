#pragma once

#include <string>

#include "platform/core/Clock.h"
#include "platform/core/Signal.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::BusinessLogic {

/// Something that a player paid for in the store.
struct Purchase {
    bool isRestored = false;  ///< bought once before
    bool hasSucceeded = false;
    std::string productId;
    bool isSubscription = false;
    std::string baseCost;  ///< the price paid, as a number
};

/// What a service for purchases tells. This build has none.
class IInAppPurchasesService : public virtual ICoreService {
public:
    Signal<const Purchase&> PurchaseUpdated;
    Signal<const Purchase&> SubscriptionRenewed;
};

/// What became of all purchases.
class IPurchaseDataSource {
public:
    virtual ~IPurchaseDataSource() = default;
    Signal<> PurchaseMade;
    virtual bool WasPurchaseMade() const = 0;
    virtual DateTime LastPurchaseTime() const = 0;  ///< local; zero before the first
};

}  // namespace Veltrane::BusinessLogic
