#pragma once

#include "sdk/crosspromo/waterfall/MoreGamesWaterfallSource.h"
#include "sdk/services/IConsentService.h"

namespace Veltrane::CrossPromo::WaterfallSource {

class CrossPromoWaterfallSourceConfigNode;

/// Gets the campaigns from our campaign server. With a consent service, the "default" queue is requested only
/// after the user's decision, and the device's advertising identifier is sent only if he consents.
class CrossPromoWaterfallSource : public IWaterfallsSource,
                                  public IMoreGamesWaterfallSource,
                                  public std::enable_shared_from_this<CrossPromoWaterfallSource> {
public:
    bool IsInitialized() const override { return isInitialized; }
    void Initialize(GetController getAdController) override;
    void PrepareQueueByName(const std::string& queueName, bool cache) override;
    void Deinitialize() override;
    Task<std::shared_ptr<IAdSignature>> GetSkAdNetworkSignatureAsync(const std::string& promotedAppId,
                                                                     AdUnit adUnit,
                                                                     uint16_t fidelityType) override;
    Task<std::optional<SelectorData>> GetPatternSelectorDataAsync(AdUnit adUnit, std::string queueName,
                                                                  CancellationToken cancellationToken,
                                                                  std::optional<float> timeout) override;
    void AttachMoreGamesController(IMoreGamesController* controller) override;

private:
    void FollowConsent(Privacy::IConsentService& consent);
    void ProcessConsentStatus(Privacy::ConsentStatus status);
    Task<> GetIdfaAndRequestAds();
    void QueryServiceForAds();
    Task<> QueryForAdUnitsQueue(std::string queueName, bool cache);
    /// Gives the campaigns in the server's answer to the controllers. Returns false if the answer is empty or
    /// invalid.
    bool ProcessQueueResponse(const std::string& queueName, const std::string& text);
    void ProcessResponse(const CrossPromoQueue& queue, AdUnit adUnit, const std::string& campaignId,
                         const std::string& queueName);

    GetController GetAdController;                                    ///< null while the source is stopped
    std::shared_ptr<CrossPromoWaterfallSourceConfigNode> configNode;  ///< null while the source is stopped
    std::string advertisingId;
    std::string appId;
    std::optional<Privacy::ConsentStatus> lastConsentStatus;  ///< no value before the first status
    std::shared_ptr<MoreGamesWaterfallSource> moreGamesWaterfallSource;
    /// The last answer for each queue, by the queue's name.
    OrderedMap<std::string, CrossPromoWaterfallResponse> lastResponses;
    bool isInitialized = false;
    ScopedConnection consentChanged;
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
