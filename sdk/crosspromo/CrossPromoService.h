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

/// Our campaigns for our other games. It brings together where they come from, who shows them, and who
/// carries out clicks and impressions; all of these are found among the registered types.
///
///     auto service = Core::GetService<CrossPromoService>();
///     if (auto square = service ? service->GetAd<EmbeddedSquare>() : nullptr) square->Show();
class CrossPromoService : public virtual ICoreService, public Reachable<CrossPromoService> {
public:
    static constexpr const char* NoAdvertisingId = "00000000-0000-0000-0000-000000000000";
    static void Describe(TypeBuilder<CrossPromoService>& type);

    CrossPromoService();
    ~CrossPromoService() override;

    bool IsInitialized() const override { return isInitialized; }
    void InitializeService() override;
    void DeinitializeService() override;

    void PrepareQueues();  ///< asks for all campaigns, once; before the start: with it

    // Without a placement: the unit's default one
    bool IsAdAvailable(AdUnit adUnit);
    bool IsAdAvailable(AdUnit adUnit, const std::string& placement);
    std::shared_ptr<IAd> GetAd(AdUnit adUnit);  ///< or none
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
    /// That many in a row; none where there was no advertisement.
    template <class T>
    std::vector<std::shared_ptr<T>> GetAdsInBulk(size_t count) {
        std::vector<std::shared_ptr<T>> ads(count);
        for (auto& ad : ads) ad = GetAd<T>();
        return ads;
    }

    // Both throw ArgumentOutOfRangeError for an unknown unit.
    IAdUnitController* GetAdUnitController(AdUnit adUnit) const;             ///< none when the build has none
    const AdUnitConfiguration* GetAdUnitConfiguration(AdUnit adUnit) const;  ///< none while stopped

    bool CanShowAd(const AdData& adData) const;
    bool CanShowAd(const AdFilterArgs& args) const;  ///< the promoted app isn't installed
    bool IsFullscreenAdCurrentlyDisplayed() const;

    /// The result is true when a target has carried out the click. Targets may change the information.
    Task<bool> ExecuteClickAsync(AdUnit adUnit, std::shared_ptr<IAdInfo> info);
    Task<bool> ExecuteClickAsync(AdUnit adUnit, DisplayedAdInfo adInfo, std::string appId,
                                 std::vector<std::string> eventEndpoints);
    void ExecuteImpression(AdUnit adUnit, const std::shared_ptr<IAdInfo>& info, bool doAdvanceQueue);
    void ExecuteImpression(DisplayedAdInfo adInfo, std::vector<std::string> impressionEndpoints,
                           bool processUrls = true);

    Task<std::string> GetAdvertisingId();  ///< asks the device; the last known one when it doesn't tell
    const std::string& CachedAdvertisingId() const { return cachedAdvertisingId; }
    void ForgetAdvertisingId() { cachedAdvertisingId = NoAdvertisingId; }

    bool IsAppOffline() const;

    Task<std::optional<SelectorData>> GetPatternSelectorDataAsync(AdUnit adUnit,
                                                                  CancellationToken cancellationToken = {},
                                                                  std::optional<float> timeout = {});
    Task<std::optional<SelectorData>> GetPatternSelectorDataAsync(AdUnit adUnit, std::string queueName,
                                                                  CancellationToken cancellationToken = {},
                                                                  std::optional<float> timeout = {});

    IWaterfallsSource* WaterfallsSource() const { return waterfallsSource.get(); }
    IAdFilter* AdFilter() const { return adFilter.get(); }
    CrossPromo::AssetsDownloadManager& AssetsDownloadManager() { return assetsDownloadManager; }
    static void DiscardFile(const std::string& localPath, bool mayBeSound = false) {
        if (Exists()) Current().assetsDownloadManager.Discard(localPath, mayBeSound);
    }
    /// Cancelled when the service stops: what is under way ends with it. Never without a service.
    static CancellationToken Ending() { return Exists() ? Current().ending.Token() : CancellationToken(); }

private:
    using ClickTargets = std::vector<std::shared_ptr<IClickTarget>>;
    using ImpressionTargets = std::vector<std::shared_ptr<IImpressionTarget>>;

    void MakeTargets();
    std::string DefaultPlacement(AdUnit adUnit) const;
    IMoreGamesController* MoreGamesController() const;

    CrossPromo::AssetsDownloadManager assetsDownloadManager;
    std::shared_ptr<CrossPromoConfigNode> configNode;  ///< while it runs
    std::array<std::shared_ptr<IAdUnitController>, 6> controllers;
    std::shared_ptr<IWaterfallsSource> waterfallsSource;
    std::shared_ptr<IAdFilter> adFilter;
    ImpressionTargets impressionTargets;  ///< highest priority first, like the next
    ClickTargets clickTargets;
    std::string cachedAdvertisingId = NoAdvertisingId;
    bool areQueuesWanted = false, areQueuesPrepared = false;
    bool isInitialized = false;
    CancellationSource ending;
};

}  // namespace Veltrane::CrossPromo
