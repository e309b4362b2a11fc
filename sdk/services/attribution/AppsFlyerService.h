#pragma once

#include <array>
#include <atomic>
#include <memory>
#include <string>

#include "platform/vendors/AttributionKit.h"
#include "sdk/core/Lasting.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/attribution/AppsFlyerConfigNode.h"
#include "sdk/services/attribution/AppsFlyerListener.h"

namespace Veltrane::Attribution::AppsFlyer {

/// Starts the vendor's library after the user was asked for consent, even if he refused: the library reads
/// the answer itself. The library can't be stopped, so KeptState remains when the SDK is stopped.
class AppsFlyerService : public CoreService, public IAttributionService {
public:
    Attribution::ConversionStatus ConversionDataStatus() const override {
        return kept->listener->ConversionStatus();
    }
    bool IsAttributionProviderStarted() const override { return kept->isStarted; }
    std::string UniqueDeviceId() const override;
    const Data* ConversionData() const override { return kept->listener->ConversionData(); }
    Attribution::DeepLinkStatus DeepLinkDataStatus() const override {
        return kept->listener->DeepLinkStatus();
    }
    const Data* DeepLinkData() const override { return kept->listener->DeepLinkData(); }

    void StartAttributionProvider() override;
    void SetCustomUserId(const std::string& customUserId) override;
    using IAttributionService::SendEvent;
    void SendEvent(const std::string& eventName, const Parameters& parameters) override;
    void TrackPurchase(double revenue, const std::string& currency, const std::string& contentId) override;
    void LogAdRevenue(const std::string& monetizationNetwork, AdRevenueMediation mediation, double revenue,
                      const std::string& revenueCurrency, const Parameters& revenueParameters) override;
    void SetAdditionalData(const Parameters& additionalData) override;

    static void Describe(TypeBuilder<AppsFlyerService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    /// State that is kept when the SDK is stopped.
    struct KeptState {
        bool isStarted = false;
        std::shared_ptr<AppsFlyerListener> listener = std::make_shared<AppsFlyerListener>();
    };
    static Lasting<KeptState> lasting;

    void PassOnAnswers();
    void Open(AttributionKit& opened);
    void StartPurchaseConnector();
    template <class Call>
    void Report(Call call) const;
    bool HasRequiredConsents() const;
    void TrackUninstalls();

    std::shared_ptr<Configuration::AppsFlyerConfigNode> configNode;
    std::shared_ptr<KeptState> kept = lasting.Get();
    std::atomic<AttributionKit*> kit = nullptr;  ///< null while the service isn't initialized
    bool hasCustomUserId = false;
    std::array<ScopedConnection, 4> answers;
    ScopedConnection consentChanged, tokenReceived;
};

}  // namespace Veltrane::Attribution::AppsFlyer
