#pragma once

#include <array>

#include "platform/core/Reachable.h"
#include "sdk/core/CoreService.h"
#include "sdk/crosspromo/AdFilter.h"
#include "sdk/crosspromo/AssetsDownloadManager.h"
#include "sdk/crosspromo/CrossPromoConfigNode.h"
#include "sdk/crosspromo/IWaterfallsSource.h"
#include "sdk/crosspromo/Targets.h"

namespace Veltrane::CrossPromo {

/// Offers advertisements for our other games. The service connects the source of the campaigns, a controller
/// for each ad unit, and the targets that handle clicks and impressions. It finds all their classes among the
/// registered types. To show an advertisement:
///
///     auto service = Core::GetService<CrossPromoService>();
///     if (auto page = service ? service->GetAd<Interstitial>() : nullptr) page->Show();
class CrossPromoService : public virtual ICoreService, public Reachable<CrossPromoService> {
public:
    static constexpr const char* NoAdvertisingId = "00000000-0000-0000-0000-000000000000";
    static void Describe(TypeBuilder<CrossPromoService>& type);

    CrossPromoService();
    ~CrossPromoService() override;

    bool IsInitialized() const override { return isInitialized; }
    void InitializeService() override;
    void DeinitializeService() override;

    /// Requests all campaigns. Further calls have no effect. If the service isn't initialized yet,
    /// InitializeService() makes the request.
    void PrepareQueues();

    // The functions without the argument `placement` use the default placement of the ad unit.
    bool IsAdAvailable(AdUnit adUnit);
    bool IsAdAvailable(AdUnit adUnit, const std::string& placement);
    std::shared_ptr<IAd> GetAd(AdUnit adUnit);  ///< null if no advertisement is ready
    std::shared_ptr<IAd> GetAd(AdUnit adUnit, const std::string& placement);

    template <class T>
    bool IsAdAvailable() {
        return IsAdAvailable(T::Unit);
    }
    template <class T>
    bool IsAdAvailable(const std::string& placement) {
        return IsAdAvailable(T::Unit, placement);
    }
    template <class T>
    std::shared_ptr<T> GetAd() {
        return std::dynamic_pointer_cast<T>(GetAd(T::Unit));
    }
    template <class T>
    std::shared_ptr<T> GetAd(const std::string& placement) {
        return std::dynamic_pointer_cast<T>(GetAd(T::Unit, placement));
    }
    /// Calls GetAd() `count` times. Elements are null where no advertisement was ready. Several elements may
    /// show the same campaign, except for interactive icons.
    template <class T>
    std::vector<std::shared_ptr<T>> GetAdsInBulk(size_t count) {
        std::vector<std::shared_ptr<T>> ads(count);
        for (auto& ad : ads) ad = GetAd<T>();
        return ads;
    }

    // Both functions throw ArgumentOutOfRangeError for an unknown unit. The controller is null if no class is
    // registered for the unit. The configuration is null while the service is stopped.
    IAdUnitController* GetAdUnitController(AdUnit adUnit) const;
    const AdUnitConfiguration* GetAdUnitConfiguration(AdUnit adUnit) const;

    /// True if the promoted app isn't installed, or if the campaign has the flag `ignoreWhitelist`.
    bool CanShowAd(const AdData& adData) const;
    bool CanShowAd(const AdFilterArgs& args) const;  ///< true if the promoted app isn't installed
    bool IsFullscreenAdCurrentlyDisplayed() const;

    /// Passes a click to the click targets until one of them handles it. The result tells whether the click
    /// was handled. Targets may change `info`.
    Task<bool> ExecuteClickAsync(AdUnit adUnit, std::shared_ptr<IAdInfo> info);
    /// Handles a click on one app of an advertisement that promotes several. `eventEndpoints` are the
    /// tracking links.
    Task<bool> ExecuteClickAsync(AdUnit adUnit, DisplayedAdInfo adInfo, std::string appId,
                                 std::vector<std::string> eventEndpoints);
    /// Reports that an advertisement was seen. If `doAdvanceQueue` is true, its queue moves on to the next
    /// advertisement.
    void ExecuteImpression(AdUnit adUnit, const std::shared_ptr<IAdInfo>& info, bool doAdvanceQueue);
    /// Reports an impression with these tracking links. If `processUrls` is true, macros like "{REGION}" in
    /// the links are replaced first.
    void ExecuteImpression(DisplayedAdInfo adInfo, std::vector<std::string> impressionEndpoints,
                           bool processUrls = true);

    /// Returns the device's advertising identifier. If the device gives none, returns the last known
    /// identifier. If the user has refused consent, returns NoAdvertisingId.
    Task<std::string> GetAdvertisingId();
    const std::string& CachedAdvertisingId() const { return cachedAdvertisingId; }
    void ForgetAdvertisingId() { cachedAdvertisingId = NoAdvertisingId; }

    bool IsAppOffline() const;

    // Return the SelectorData that the campaign server has sent for the ad unit. Wait for it for at most
    // `timeout` seconds, by default 30. The result is std::nullopt if no such data arrives.
    Task<std::optional<SelectorData>> GetPatternSelectorDataAsync(AdUnit adUnit,
                                                                  CancellationToken cancellationToken = {},
                                                                  std::optional<float> timeout = {});
    Task<std::optional<SelectorData>> GetPatternSelectorDataAsync(AdUnit adUnit, std::string queueName,
                                                                  CancellationToken cancellationToken = {},
                                                                  std::optional<float> timeout = {});

    IWaterfallsSource* WaterfallsSource() const { return waterfallsSource.get(); }
    IAdFilter* AdFilter() const { return adFilter.get(); }
    CrossPromo::AssetsDownloadManager& AssetsDownloadManager() { return assetsDownloadManager; }
    static void DiscardFile(const std::string& localPath, bool mayBeIntact = false) {
        if (Exists()) Current().assetsDownloadManager.Discard(localPath, mayBeIntact);
    }
    /// A token that is cancelled when the service stops, for operations that must end then. If there is no
    /// service, the token is never cancelled.
    static CancellationToken Ending() { return Exists() ? Current().ending.Token() : CancellationToken(); }

private:
    using ClickTargets = std::vector<std::shared_ptr<IClickTarget>>;
    using ImpressionTargets = std::vector<std::shared_ptr<IImpressionTarget>>;

    void MakeTargets();
    std::string DefaultPlacement(AdUnit adUnit) const;
    IMoreGamesController* MoreGamesController() const;

    CrossPromo::AssetsDownloadManager assetsDownloadManager;
    std::shared_ptr<CrossPromoConfigNode> configNode;  ///< null while the service is stopped
    /// Indexed by AdUnit; elements may be null.
    std::array<std::shared_ptr<IAdUnitController>, 6> controllers;
    std::shared_ptr<IWaterfallsSource> waterfallsSource;
    std::shared_ptr<IAdFilter> adFilter;
    ImpressionTargets impressionTargets;  ///< sorted, highest priority first
    ClickTargets clickTargets;            ///< sorted, highest priority first
    std::string cachedAdvertisingId = NoAdvertisingId;
    bool areQueuesWanted = false, areQueuesPrepared = false;
    bool isInitialized = false;
    CancellationSource ending;
};

}  // namespace Veltrane::CrossPromo
