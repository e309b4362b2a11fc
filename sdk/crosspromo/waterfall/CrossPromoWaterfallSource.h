#pragma once

#include "sdk/crosspromo/waterfall/MoreGamesWaterfallSource.h"
#include "sdk/services/IConsentService.h"

namespace Veltrane::CrossPromo::WaterfallSource {

class CrossPromoWaterfallSourceConfigNode;

/// Asks our campaign server. The device's advertising identifier goes along only when the user allows it;
/// the "default" queue waits for that decision.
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
    /// False when it holds nothing, or nothing that can be read.
    bool ProcessQueueResponse(const std::string& queueName, const std::string& text);
    void ProcessResponse(const CrossPromoQueue& queue, AdUnit adUnit, const std::string& campaignId,
                         const std::string& queueName);

    GetController GetAdController;  ///< none while stopped, like the next
    std::shared_ptr<CrossPromoWaterfallSourceConfigNode> configNode;
    std::string advertisingId;
    std::string appId;
    std::optional<Privacy::ConsentStatus> lastConsentStatus;  ///< acted upon
    std::shared_ptr<MoreGamesWaterfallSource> moreGamesWaterfallSource;
    OrderedMap<std::string, CrossPromoWaterfallResponse> lastResponses;  ///< by queue
    bool isInitialized = false;
    ScopedConnection consentChanged;
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
