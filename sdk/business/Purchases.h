#pragma once

#include <string>

#include "platform/core/Clock.h"
#include "platform/core/Signal.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::BusinessLogic {

/// Something that a player paid for in the store.
struct Purchase {
    bool isRestored = false;  ///< bought earlier and now restored
    bool hasSucceeded = false;
    std::string productId;
    bool isSubscription = false;
    std::string baseCost;  ///< the price, for example "4.99"
};

/// Interface of a service for purchases in the game. This build has no such service.
class IInAppPurchasesService : public virtual ICoreService {
public:
    Signal<const Purchase&> PurchaseUpdated;
    Signal<const Purchase&> SubscriptionRenewed;
};

/// Tells whether and when the player has bought something.
class IPurchaseDataSource {
public:
    virtual ~IPurchaseDataSource() = default;
    Signal<> PurchaseMade;
    virtual bool WasPurchaseMade() const = 0;
    virtual DateTime LastPurchaseTime() const = 0;  ///< local time; zero if there was none
};

}  // namespace Veltrane::BusinessLogic
