#pragma once

#include "sdk/crosspromo/CrossPromoService.h"

namespace Veltrane::CrossPromo {

/// The "more games" page, which shows all our games, as an advertisement. There is only one at a time.
class MoreGames : public IAd, public std::enable_shared_from_this<MoreGames> {
public:
    static constexpr AdUnit Unit = AdUnit::MoreGames;
    MoreGames();

    /// Returns an empty record, because the page shows many games.
    std::shared_ptr<CrossPromo::DisplayedAdInfo> DisplayedAdInfo() const override;
    void Show() override;
    void Click() override { Clicked.RaiseLogged(ListenerError); }
    void Hide() override {}
    void Destroy() override { isDestroyed = true; }
    void Impress() override {}
    void AddTrackingParam(const std::string& key, const std::string& value) override;

    const std::string uid;
    bool IsDestroyed() const { return isDestroyed; }

private:
    Task<> ShowAsync();
    bool isDestroyed = false;
};

/// Controller of the "more games" page. Downloads the page when it is shown, and handles clicks and
/// impressions for each game on it.
class MoreGamesController : public IAdUnitController,
                            public IFullscreenAdController,
                            public IMoreGamesController,
                            public std::enable_shared_from_this<MoreGamesController> {
public:
    /// Seconds. If the download takes longer, the page isn't shown.
    static constexpr float DownloadLimit = 5;
    static void Describe(TypeBuilder<MoreGamesController>& type);
    ~MoreGamesController() override { Forget(); }

    bool IsAvailable() const override { return !contentUrl.empty(); }
    void Initialize() override;
    void Deinitialize() override;
    std::shared_ptr<IAd> GetAdForPlacement(const std::string& placement) override;
    void SetWaterfallsData(const std::vector<WaterfallEntry>&) override {}
    bool IsAdAvailableForPlacement(const std::string&) override { return IsAvailable(); }
    void AdvanceQueue(const std::string&) override {}
    bool IsCurrentlyDisplayingFullscreenAd() const override { return isCurrentlyDisplayingFullscreenAd; }
    void SetMoreGamesData(const std::string& contentUrl, const AdInfos& adInfos) override;
    void SetClickTarget(std::shared_ptr<IClickTarget> target) override { clickTarget = std::move(target); }

    static Task<> ShowMoreGames();  ///< uses the controller that was initialized last
    static void HandleAdEvent(const std::string& adId, const std::string& eventId, const std::string& data);

private:
    void Forget() {
        if (controller == this) controller = nullptr;
    }
    Task<> ShowPage();
    std::string AppsToLeaveOut() const;
    void FailShow();
    void Handle(const std::string& adId, const std::string& eventId, const std::string& data);
    void OnClick(const std::string& data);
    Task<> ClickApp(std::string appId);
    void OnImpression(const std::string& data);
    void OnHidden();
    void OnShown(bool success);

    std::string contentUrl;
    AdInfos adInfos;
    std::shared_ptr<IClickTarget> clickTarget;
    std::shared_ptr<MoreGames> currentAd;
    bool isDisplaying = false;  ///< from the call of ShowMoreGames() until the page is hidden
    bool isCurrentlyDisplayingFullscreenAd = false;
    /// The controller that receives the plug-in's events.
    static inline MoreGamesController* controller = nullptr;
};

}  // namespace Veltrane::CrossPromo
