#pragma once

#include <string>
#include <vector>

#include "game/base/SceneSingleton.h"

namespace Veltrane::UI {
class IWindow;
}

namespace Game {

/// Shows a banner while a window with room for it is open, and hides it otherwise.
class BannerController : public SceneSingleton<BannerController> {
public:
    static void Describe(TypeBuilder<BannerController>& type);

    std::vector<std::string> windowsWithBanner;  ///< keys of the windows with room for a banner
    /// Keys of further windows, which have room for a banner during play. They only show it if the remote
    /// value "GAMEPLAY_BANNERS_ENABLED" is true.
    std::vector<std::string> gameplayWindowsWithBanner;

    bool CanShowBanner(const std::string& windowKey) const;
    bool CanShowGameplayBanner(const std::string& windowKey) const;
    void RefreshBanner(float delay);  ///< hides the banner after so many seconds if no window wants it
    void ForceHideBanner();

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void HandlePluginMenagerReady();
    void HandleWindowWillShow(const Veltrane::UI::IWindow& window);
    void HandleWindowWillHide(const Veltrane::UI::IWindow& window);
    void OnBannerDisplay();
    void HideUnwanted();

    std::string askedFor;  ///< key of the window that the banner is shown for; empty: none
    ScopedConnection willShow, willHide;
};

}  // namespace Game
