#pragma once

#include <atomic>
#include <memory>
#include <optional>
#include <string>

#include "platform/vendors/AttributionKit.h"
#include "sdk/core/Lasting.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/attribution/AppsFlyerConfigNode.h"

namespace Veltrane::Attribution::AppsFlyer {

/// Starts the vendor's kit once the user has been asked for consent, whatever the answer: the kit reads that
/// itself. The kit can't be stopped, so what it has said holds for the life of the program.
class AppsFlyerService : public CoreService,
                         public IAttributionService,
                         public std::enable_shared_from_this<AppsFlyerService> {
public:
    Attribution::ConversionStatus ConversionDataStatus() const override { return known->conversionStatus; }
    bool IsAttributionProviderStarted() const override { return known->isStarted; }
    std::string UniqueDeviceId() const override;
    const Data* ConversionData() const override;
    Attribution::DeepLinkStatus DeepLinkDataStatus() const override { return known->deepLinkStatus; }
    const Data* DeepLinkData() const override;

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
    struct Known {
        bool isStarted = false;
        Attribution::ConversionStatus conversionStatus = Attribution::ConversionStatus::Unspecified;
        Attribution::DeepLinkStatus deepLinkStatus = Attribution::DeepLinkStatus::Unspecified;
        std::optional<Data> conversionData, deepLinkData;
    };
    static Lasting<Known> lasting;

    void ListenTo(AttributionKit& opened);
    void Open(AttributionKit& opened);
    void StartPurchaseConnector();
    template <class Call>
    void Report(Call call) const;
    bool HasRequiredConsents() const;
    void TrackUninstalls();
    void OnConversionDataSuccess(const std::string& conversionData);
    void OnConversionDataFail(const std::string& error);
    void OnDeepLinkReceived(const AttributionKit::DeepLink& link);

    std::shared_ptr<Configuration::AppsFlyerConfigNode> configNode;
    std::shared_ptr<Known> known = lasting.Get();
    std::atomic<AttributionKit*> kit = nullptr;  ///< none before the start, or when it failed
    bool hasCustomUserId = false;
    ScopedConnection conversionSuccess, conversionFail, deepLinkReceived, purchaseValidated, purchaseRefused;
    ScopedConnection consentChanged, tokenReceived;
};

}  // namespace Veltrane::Attribution::AppsFlyer
