#pragma once

#include <string>
#include <vector>

#include "game/base/SceneSingleton.h"

namespace Veltrane::UI {
class IWindow;
}

namespace Game {

/// Has a banner shown below those windows that leave it room, and no other.
class BannerController : public SceneSingleton<BannerController> {
public:
    static void Describe(TypeBuilder<BannerController>& type);

    std::vector<std::string> windowsWithBanner;          ///< their keys
    std::vector<std::string> gameplayWindowsWithBanner;  ///< only where the makers allow it during play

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

    std::string askedFor;  ///< the window below which it belongs now; empty: it belongs nowhere
    ScopedConnection willShow, willHide;
};

}  // namespace Game
