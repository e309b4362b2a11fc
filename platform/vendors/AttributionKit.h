#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"
#include "platform/core/Value.h"

namespace platform {

/// Interface to a vendor's library that finds out which advertisement led the player to install the game. It
/// raises its signals on its own thread.
class AttributionKit : public Reachable<AttributionKit> {
public:
    using Data = OrderedMap<std::string, Value>;
    using Parameters = OrderedMap<std::string, std::string>;

    struct DeepLink {
        enum class Status { Found, NotFound, Error };
        Status status = Status::NotFound;
        std::string error;  ///< for Status::Error: "Timeout", "Network", "HttpStatusCode" or "Unexpected"
        Data data;
    };
    /// Settings for ObservePurchases(), which makes the library report purchases by itself.
    struct PurchaseConnector {
        bool isSandbox = false;
        bool logsSubscriptions = true, logsPurchases = true;
        bool validates = true;
    };
    struct AdRevenue {
        std::string network;
        int32_t mediation = 0;  ///< code of the mediation library, as the attribution library defines it
        std::string currency;
        double revenue = 0;
    };

    virtual ~AttributionKit() = default;

    /// Conversion data tells whether an advertisement led to the installation, and which. The argument is
    /// JSON for ReadConversionData().
    Signal<const std::string&> ConversionDataSuccess;
    Signal<const std::string&> ConversionDataFail;
    Signal<const DeepLink&> DeepLinkReceived;
    Signal<const std::string&> PurchaseValidated;
    Signal<const std::string&> PurchaseRefused;

    virtual void Initialize(const std::string& accountKey, const std::string& applicationId) = 0;
    virtual void SubscribeToDeepLinks() = 0;
    virtual void SetDebug(bool isOn) = 0;
    /// Sets whether the library itself reads the player's consent to data processing, which the library for
    /// consent dialogs has stored on the device.
    virtual void CollectConsentStrings(bool isOn) = 0;
    virtual void ObservePurchases(const PurchaseConnector& setup) = 0;

    virtual void SetCustomerUserId(const std::string& id) = 0;
    virtual void SetInviteLink(const std::string& templateId) = 0;
    virtual void Start() = 0;
    virtual void SetUninstallToken(const std::string& token) = 0;

    virtual void SendEvent(const std::string& name, const Parameters& parameters) = 0;
    virtual void LogAdRevenue(const AdRevenue& revenue, const Parameters& parameters) = 0;
    virtual void SetAdditionalData(const Parameters& data) = 0;
    virtual std::string DeviceId() = 0;
    virtual Data ReadConversionData(const std::string& json) = 0;  ///< throws if the text is invalid
};

}  // namespace platform
