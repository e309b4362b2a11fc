#pragma once

#include "platform/core/Task.h"
#include "sdk/crosspromo/IAdUnitController.h"

namespace Veltrane::CrossPromo {

/// Data from the campaign server for games that show advertisements from several providers. The patterns tell
/// in which order an ad unit should try the providers. The SDK only passes them on.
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

    std::string ToString() const;  ///< text for the log: patterns that aren't the default, and the timeout
};

/// A signature that proves which advertisement led to an installation. Not used on this platform.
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

/// A source of campaigns. CrossPromoService creates the class that CrossPromoConfigNode::waterfallsSource
/// names.
class IWaterfallsSource {
public:
    using GetController = std::function<IAdUnitController*(AdUnit)>;

    virtual ~IWaterfallsSource() = default;
    virtual bool IsInitialized() const = 0;  ///< true once the first campaigns have arrived
    virtual void Initialize(GetController getAdController) = 0;
    /// Requests the campaigns of a queue. If `cache` is true, the answer is stored on the device and used
    /// again when a later request gets no valid answer.
    virtual void PrepareQueueByName(const std::string& queueName, bool cache) = 0;
    virtual void Deinitialize() = 0;
    virtual Task<std::shared_ptr<IAdSignature>> GetSkAdNetworkSignatureAsync(const std::string& promotedAppId,
                                                                             AdUnit adUnit,
                                                                             uint16_t fidelityType) = 0;
    /// Waits until the campaigns of the queue have arrived, for at most `timeout` seconds, by default 30. The
    /// result is std::nullopt if they don't arrive in time or contain no SelectorData.
    virtual Task<std::optional<SelectorData>> GetPatternSelectorDataAsync(AdUnit adUnit,
                                                                          std::string queueName,
                                                                          CancellationToken cancellationToken,
                                                                          std::optional<float> timeout) = 0;
};

/// Interface for campaign sources that also deliver the "more games" page.
class IMoreGamesWaterfallSource {
public:
    virtual ~IMoreGamesWaterfallSource() = default;
    virtual void AttachMoreGamesController(IMoreGamesController* controller) = 0;
};

}  // namespace Veltrane::CrossPromo
