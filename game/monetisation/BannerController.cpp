#include "game/monetisation/BannerController.h"

#include <algorithm>

#include "game/monetisation/ZQPluginsBinding.h"
#include "platform/device/Device.h"
#include "sdk/core/Core.h"
#include "sdk/core/TesterContract.h"
#include "sdk/ui/IUIService.h"

namespace Game {
namespace {

bool Contains(const std::vector<std::string>& keys, const std::string& key) {
    return std::ranges::find(keys, key) != keys.end();
}

ZQPluginsBinding* Binding() { return dynamic_cast<ZQPluginsBinding*>(IAdvertisements::Instance()); }

bool AreThereBanners() {
    return IAdvertisements::IsReady() && ZQPluginsBinding::BANNERS_ENABLED &&
           Device::Current().facts.reachability != Reachability::None;
}

}  // namespace

void BannerController::Describe(TypeBuilder<BannerController>& type) {
    type.Field<&BannerController::windowsWithBanner>()
        .Field<&BannerController::gameplayWindowsWithBanner>()
        .Method("HideUnwanted", &BannerController::HideUnwanted)
        .Method("RefreshBanner", &BannerController::RefreshBanner)
        .Method("ForceHideBanner", &BannerController::ForceHideBanner);
}

bool BannerController::CanShowGameplayBanner(const std::string& windowKey) const {
    return Contains(gameplayWindowsWithBanner, windowKey) && ZQPluginsBinding::GAMEPLAY_BANNERS_ENABLED &&
           AreThereBanners();
}

bool BannerController::CanShowBanner(const std::string& windowKey) const {
    return CanShowGameplayBanner(windowKey) || (Contains(windowsWithBanner, windowKey) && AreThereBanners());
}

void BannerController::OnCreate() {
    SceneSingleton::OnCreate();
    ZQPluginsBinding::BannerDisplayEvent.Add(this, &BannerController::OnBannerDisplay);
}

void BannerController::OnStart() {
    if (IAdvertisements::IsReady()) {
        HandlePluginMenagerReady();
    } else {
        IAdvertisements::InitializationEvent.Add(this, &BannerController::HandlePluginMenagerReady);
    }
    if (!Core::UI) return;
    willShow = Core::UI->WindowWillShow().Add(this, &BannerController::HandleWindowWillShow);
    willHide = Core::UI->WindowWillHide().Add(this, &BannerController::HandleWindowWillHide);
}

/// The windows of the scene are destroyed after this object. Their events must not show a banner any more.
void BannerController::OnDestroy() {
    willShow.Disconnect();
    willHide.Disconnect();
}

void BannerController::HandlePluginMenagerReady() {
    if (IAdvertisements::IsReady()) RefreshBanner(1);
}

void BannerController::RefreshBanner(float delay) {
    CancelCalls("HideUnwanted");
    CallLater("HideUnwanted", delay);
}

void BannerController::ForceHideBanner() {
    if (auto binding = Binding()) binding->HideBanner();
}

void BannerController::HandleWindowWillShow(const Veltrane::UI::IWindow& window) {
    CancelCalls("HideUnwanted");
    auto isWanted = CanShowBanner(window.Key());
    askedFor = isWanted ? window.Key() : "";
    if (auto binding = Binding()) isWanted ? void(binding->ShowBanner()) : binding->HideBanner();
}

/// Hides the banner with its window. If another window has opened in the meantime, the banner now belongs to
/// that one and stays.
void BannerController::HandleWindowWillHide(const Veltrane::UI::IWindow& window) {
    if (askedFor != window.Key()) return;
    CancelCalls("HideUnwanted");
    askedFor.clear();
    if (auto binding = Binding()) binding->HideBanner();
}

/// Hides a banner that appears so late that its window has already been closed.
void BannerController::OnBannerDisplay() {
    if (askedFor.empty()) CallLater("HideUnwanted", 0.1f);
}

/// Hides the banner if no window wants it. While the tester overlay is open, waits: it may have shown the
/// banner.
void BannerController::HideUnwanted() {
    auto testers = Core::GetService<Veltrane::TesterGUI::ITesterGUIService>();
    if (testers && testers->IsVisible()) return CallLater("HideUnwanted", 1);
    auto binding = askedFor.empty() ? Binding() : nullptr;
    if (binding) binding->HideBanner();
}

void RegisterBannerController(TypeRegistry& types) {
    AddComponent<BannerController>(types, "Game.BannerController");
}

}  // namespace Game
