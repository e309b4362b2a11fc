#pragma once

#include "sdk/ads/AdEvents.h"
#include "sdk/ads/AdUnitController.h"

namespace Veltrane::Advertisements::Banners {

/// Shows a banner until it is hidden, each time from whom the selector chooses anew, and takes it away while
/// a full-screen advertisement is up.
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
    bool IsTaken() const override { return false; }  ///< the newest request replaces it
    bool CanEnd() const override { return true; }
    void Hear(IAdUnitProvider<IBannerAdResult>& provider, AdState state) override {
        AdUnitControllerBase::Hear(provider, state);  // ends often, also of what nobody has asked for
    }
    void ShowInternal(const std::string& placement) override;
    void HandleFinish(Result result) override;

private:
    void StopLoop();
    void HideAllBut(const IAdProvider* shown);
    void OnApplicationFocus(bool isFocused);
    Task<> SwapTimer(std::string placement, CancellationToken token);
    Task<> ShowBannerAsync(std::string placement, CancellationToken token);

    bool wasBannerShown = false;  ///< somebody wants one: it comes back after a full-screen advertisement
    bool isHidden = true;         ///< since the last request: one that still prepares shows nothing
    bool isFullscreenAdShown = false;
    std::optional<CancellationSource> cts;  ///< of the running loop
    ScopedConnection shown;                 ///< to the states of what is on screen
    ScopedConnection focus;
};

}  // namespace Veltrane::Advertisements::Banners
