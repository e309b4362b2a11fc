#pragma once

#include "sdk/ads/AdEvents.h"
#include "sdk/ads/AdUnitController.h"

namespace Veltrane::Advertisements::Banners {

/// Shows banners until Hide() is called. Every bannerRefreshTimeMs, the selector chooses the provider of the
/// next banner. The banner is hidden while a full-screen advertisement is shown.
class BannerController : public AdUnitController<IBannerAdResult>,
                         public IBannerController,
                         public IAdEventHandler<Events::FullscreenAdShownEvent>,
                         public IAdEventHandler<Events::FullscreenAdHiddenEvent> {
public:
    using AdUnitController<IBannerAdResult>::Prepare;
    using AdUnitController<IBannerAdResult>::Show;

    void Initialize() override;
    void Deinitialize() override;
    void Prepare(const std::string& placement = DefaultPlacement) override { currentPlacement = placement; }
    void Show(const std::string& placement = DefaultPlacement) override;
    void Hide() override;
    void Destroy() override;
    void OnAdEvent(const Events::FullscreenAdShownEvent& adEvent) override;
    void OnAdEvent(const Events::FullscreenAdHiddenEvent& adEvent) override;

protected:
    Result GetDefaultResult() override { return std::make_shared<BannerAdResult>(currentPlacement); }
    /// Always false: a new request replaces the current banner.
    bool IsTaken() const override { return false; }
    bool CanEnd() const override { return true; }
    void OnStateReported(IAdUnitProvider<IBannerAdResult>& provider, AdState state) override {
        // Handle all states: unlike other advertisements, a banner also changes its state without a request.
        AdUnitControllerBase::OnStateReported(provider, state);
    }
    void ShowInternal(const std::string& placement) override;
    void HandleFinish(Result result) override;

private:
    void StopLoop();
    void HideAllBut(const IAdProvider* shown);
    void OnApplicationFocus(bool isFocused);
    Task<> SwapTimer(std::string placement, CancellationToken token);
    Task<> ShowBannerAsync(std::string placement, CancellationToken token);

    // While a full-screen advertisement is shown, Hide() doesn't change the next two flags. So the banner can
    // return afterwards.

    /// A banner was requested and not hidden since. It returns after a full-screen advertisement.
    bool wasBannerShown = false;
    /// True until the first Show(), and again after Hide(). If a banner is still being prepared when Hide()
    /// is called, it doesn't appear.
    bool isHidden = true;
    bool isFullscreenAdShown = false;
    std::optional<CancellationSource> cts;  ///< cancels the running SwapTimer()
    ScopedConnection shown;                 ///< connection to the current provider's StateChanged
    ScopedConnection focus;
};

}  // namespace Veltrane::Advertisements::Banners
