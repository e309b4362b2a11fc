#pragma once

#include <string>
#include <string_view>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "platform/core/Value.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Attribution {

enum class ConversionStatus : int32_t { Unspecified = 0, Received = 1, Failed = 2 };
enum class DeepLinkStatus : int32_t { Unspecified = 0, Found = 1, NotFound = 2, Error = 3 };

/// The mediation platform that delivered an advertisement.
enum class AdRevenueMediation : int32_t {
    PrimaryMediation = 0,
    AppLovinMax = 1,
    Custom = 2,
    Direct = 3,
    Other = 4,
};
void DescribeType(TypeBuilder<AdRevenueMediation>& type);
std::string ToText(AdRevenueMediation mediation);

/// Uses a vendor's library to find out which advertisement led the player to install the game, and reports
/// events, purchases and ad revenue to the vendor. Main thread only, except LogAdRevenue().
class IAttributionService : public virtual ICoreService {
public:
    using Data = OrderedMap<std::string, Value>;
    using Parameters = OrderedMap<std::string, std::string>;

    Signal<const Data&> ConversionDataReceived;
    Signal<const std::string&> ConversionDataFailed;
    Signal<const Data&> DeepLinkDataReceived;
    Signal<const std::string&> DeepLinkDataFailed;
    Signal<> AttributionProviderStarted;

    // These values are kept when the SDK is stopped and started again
    virtual Attribution::ConversionStatus ConversionDataStatus() const = 0;
    virtual bool IsAttributionProviderStarted() const = 0;
    /// The vendor's id for this device; empty if the vendor's library isn't available.
    virtual std::string UniqueDeviceId() const = 0;
    virtual const Data* ConversionData() const = 0;  ///< null until it was received
    virtual Attribution::DeepLinkStatus DeepLinkDataStatus() const = 0;
    virtual const Data* DeepLinkData() const = 0;  ///< data of the last link that was found, or null

    /// Starts the vendor's library. If the user wasn't asked for consent yet, it starts after his answer.
    virtual void StartAttributionProvider() = 0;
    virtual void SetCustomUserId(const std::string& customUserId) = 0;

    void SendEvent(const std::string& eventName) { SendEvent(eventName, {}); }
    virtual void SendEvent(const std::string& eventName, const Parameters& parameters) = 0;
    virtual void TrackPurchase(double revenue, const std::string& currency, const std::string& contentId) = 0;
    virtual void LogAdRevenue(const std::string& monetizationNetwork, AdRevenueMediation mediation,
                              double revenue, const std::string& revenueCurrency,
                              const Parameters& revenueParameters) = 0;  ///< any thread may call this
    virtual void SetAdditionalData(const Parameters& additionalData) = 0;

    static void Describe(TypeBuilder<IAttributionService>& type);
};

}  // namespace Veltrane::Attribution
