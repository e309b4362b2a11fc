#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"
#include "platform/core/Value.h"

namespace platform {

/// The kit that tells which advertisement brought the player here. Its answers come on a thread of its own.
class AttributionKit : public Reachable<AttributionKit> {
public:
    using Data = OrderedMap<std::string, Value>;
    using Parameters = OrderedMap<std::string, std::string>;

    struct DeepLink {
        enum class Status { Found, NotFound, Error };
        Status status = Status::NotFound;
        std::string error;  ///< "Timeout", "Network", "HttpStatusCode" or "Unexpected"
        Data data;
    };
    /// What the kit finds out about purchases by itself.
    struct PurchaseConnector {
        bool isSandbox = false;
        bool logsSubscriptions = true, logsPurchases = true;
        bool validates = true;
    };
    struct AdRevenue {
        std::string network;
        int32_t mediation = 0;  ///< the kit's number for it
        std::string currency;
        double revenue = 0;
    };

    virtual ~AttributionKit() = default;

    Signal<const std::string&> ConversionDataSuccess;  ///< JSON
    Signal<const std::string&> ConversionDataFail;
    Signal<const DeepLink&> DeepLinkReceived;
    Signal<const std::string&> PurchaseValidated;
    Signal<const std::string&> PurchaseRefused;

    virtual void Initialize(const std::string& accountKey, const std::string& applicationId) = 0;
    virtual void SubscribeToDeepLinks() = 0;
    virtual void SetDebug(bool isOn) = 0;
    virtual void CollectConsentStrings(bool isOn) = 0;  ///< those that the consent platform stores
    virtual void ObservePurchases(const PurchaseConnector& setup) = 0;

    virtual void SetCustomerUserId(const std::string& id) = 0;
    virtual void SetInviteLink(const std::string& templateId) = 0;
    virtual void Start() = 0;
    virtual void SetUninstallToken(const std::string& token) = 0;

    virtual void SendEvent(const std::string& name, const Parameters& parameters) = 0;
    virtual void LogAdRevenue(const AdRevenue& revenue, const Parameters& parameters) = 0;
    virtual void SetAdditionalData(const Parameters& data) = 0;
    virtual std::string DeviceId() = 0;
    virtual Data ReadConversionData(const std::string& json) = 0;  ///< throws for what is no such text
};

}  // namespace platform
