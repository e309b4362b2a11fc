#pragma once

#include "platform/core/Task.h"
#include "sdk/crosspromo/IAdUnitController.h"

namespace Veltrane::CrossPromo {

/// Which providers a unit tries in which order, as the campaign server wishes.
struct SelectorData {
    static void Describe(TypeBuilder<SelectorData>& type);
    static constexpr const char* InitialDefaultPattern = "mmmm";
    static constexpr const char* InitialPayerPattern = "mcm";

    std::string adUnit;
    std::string defaultPattern = InitialDefaultPattern;
    bool payerPatternOn = false;
    std::string payerPattern = InitialPayerPattern;
    bool ecpmOn = false;
    float ecpmThreshold = 0;
    int32_t timeoutMs = 0;
    bool loopPayerPattern = false;
    bool persistData = true;

    std::string ToString() const;  ///< what differs from the defaults
};

/// A signature for installations on another platform.
class IAdSignature {
public:
    virtual ~IAdSignature() = default;
    virtual std::string Signature() const = 0;
    virtual std::string Nonce() const = 0;
    virtual int64_t Timestamp() const = 0;
    virtual uint16_t CampaignId() const = 0;
    virtual std::string PromotedAppId() const = 0;
    virtual std::string PromotingAppId() const = 0;
};

/// Where campaigns come from. The configuration names the class.
class IWaterfallsSource {
public:
    using GetController = std::function<IAdUnitController*(AdUnit)>;

    virtual ~IWaterfallsSource() = default;
    virtual bool IsInitialized() const = 0;  ///< the first campaigns have arrived
    virtual void Initialize(GetController getAdController) = 0;
    /// Cached: the answer is kept for times without a connection.
    virtual void PrepareQueueByName(const std::string& queueName, bool cache) = 0;
    virtual void Deinitialize() = 0;
    virtual Task<std::shared_ptr<IAdSignature>> GetSkAdNetworkSignatureAsync(const std::string& promotedAppId,
                                                                             AdUnit adUnit,
                                                                             uint16_t fidelityType) = 0;
    /// Waits for the queue's answer, 30 seconds unless told otherwise; none when there is no data.
    virtual Task<std::optional<SelectorData>> GetPatternSelectorDataAsync(AdUnit adUnit,
                                                                          std::string queueName,
                                                                          CancellationToken cancellationToken,
                                                                          std::optional<float> timeout) = 0;
};

/// On a source that has a page of more games, too.
class IMoreGamesWaterfallSource {
public:
    virtual ~IMoreGamesWaterfallSource() = default;
    virtual void AttachMoreGamesController(IMoreGamesController* controller) = 0;
};

}  // namespace Veltrane::CrossPromo
