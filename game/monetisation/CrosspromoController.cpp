#include "game/monetisation/CrosspromoController.h"

#include <algorithm>

#include "game/base/FindWindow.h"
#include "game/base/IAdvertisements.h"
#include "game/base/MultiProjectTypeConfig.h"
#include "game/base/RemoteValue.h"
#include "game/base/Show.h"
#include "game/missions/MissionProgress.h"
#include "game/shell/windows/MessageWindows.h"
#include "platform/device/Device.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/effects/Effect.h"

namespace Game {

using Veltrane::CrossPromo::CrossPromoService;

void CrosspromoController::Describe(TypeBuilder<CrosspromoController>& type) {
    type.Field<&CrosspromoController::contentAnim>()
        .Field<&CrosspromoController::boardsWithCrosspromoVideo>()
        .Field<&CrosspromoController::rawImage>()
        .Method("ClickedOnQuib", &CrosspromoController::ClickedOnQuib);
}

void CrosspromoController::OnStart() {
    SetActive(contentAnim, false);
    StartRoutine(Begin(*this));
}

Routine CrosspromoController::Begin(CrosspromoController& self) {
    co_yield IsClosed<LoadingWindow>();
    co_yield Until([] { return IAdvertisements::IsReady() && Core::IsInitialized(); });
    if (!Core::UI) co_return;
    self.windows = Core::UI->WindowWillShow().Add(&self, &CrosspromoController::HandleWindowsWillShow);
    if (auto focused = Core::UI->GetCurrentFocusedWindow()) self.HandleWindowsWillShow(*focused);
}

bool CrosspromoController::CanShowCrosspromo() {
    return !MultiProjectTypeConfig::ItsChineseBuild && !IAdvertisements::isInReview &&
           Device::Current().facts.reachability != Reachability::None &&
           MissionProgress::PlayerMissionsAttempts >= 1 &&
           RemoteValue::GetParameter("_GAME_DISABLE_QUIB_CROSSPROMO", "", true) != "TRUE";
}

void CrosspromoController::HandleWindowsWillShow(const Veltrane::UI::IWindow& window) {
    auto& boards = boardsWithCrosspromoVideo;
    auto hasRoom = std::ranges::find(boards, window.Key()) != boards.end();
    if (hasRoom && CanShowCrosspromo()) {
        Show();
    } else {
        Hide();
    }
}

void CrosspromoController::Show() {
    auto service = Core::GetService<CrossPromoService>();
    if (currentAd || !service || !rawImage || !CanShowCrosspromo()) return;
    if (!service->IsAdAvailable<EmbeddedSquare>()) {
        if (!waiting.IsRunning()) waiting = StartRoutine(WaitForAdAvailable(*this));
        return;
    }
    currentAd = service->GetAd<EmbeddedSquare>();
    if (!currentAd) return Hide();
    constexpr int Side = 512;
    if (!renderTexture) renderTexture = std::make_shared<Picture>(Side, Side);
    rawImage->SetPicture(renderTexture);
    shown = currentAd->Shown.Add(this, [this](auto&&...) { CurrentAdShown(); });
    currentAd->Show(renderTexture, &Owner(), [this](EmbeddedSquare& square) {
        if (currentAd.get() != &square) return;
        currentAd = nullptr;
        Hide();
    });
}

Routine CrosspromoController::WaitForAdAvailable(CrosspromoController& self) {
    auto isThere = [] {
        auto service = Core::GetService<CrossPromoService>();
        return service && service->IsAdAvailable<EmbeddedSquare>();
    };
    while (!isThere()) co_yield Seconds(0.5f);
    self.waiting = {};
    self.Show();
}

/// Opens `contentAnim`, the panel that contains the video, as soon as the first video has started.
void CrosspromoController::CurrentAdShown() {
    shown.Disconnect();
    if (!currentAd || !contentAnim) return;
    SetActive(contentAnim, true);
    contentAnim->PlayReverse();
}

void CrosspromoController::ClickedOnQuib() {
    if (currentAd) currentAd->Click();
}

void CrosspromoController::Hide() {
    StopRoutine(waiting);
    shown.Disconnect();
    if (auto ad = std::exchange(currentAd, nullptr)) ad->Hide();
    SetActive(contentAnim, false);
}

void CrosspromoController::OnDestroy() {
    windows.Disconnect();
    shown.Disconnect();
    if (auto ad = std::exchange(currentAd, nullptr)) ad->Hide();
}

void RegisterCrosspromoController(TypeRegistry& types) {
    AddComponent<CrosspromoController>(types, "Game.CrosspromoController");
}

}  // namespace Game
