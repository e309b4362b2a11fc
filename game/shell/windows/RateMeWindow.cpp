#include "game/shell/windows/RateMeWindow.h"

#include "game/base/FindWindow.h"
#include "game/base/IAdvertisements.h"
#include "game/base/PlaySound.h"
#include "game/base/RemoteValue.h"
#include "game/missions/MissionProgress.h"
#include "game/shell/windows/DrawOver.h"

namespace Game {

void RateMeWindow::Describe(TypeBuilder<RateMeWindow>& type) {
    type.Field<&RateMeWindow::ENABLE_RATE_ME>()
        .Field<&RateMeWindow::FIRST_RATE_ME_POPUP_ATTEMPT>()
        .Field<&RateMeWindow::RATE_ME_POPUP_ATTEMPT_INTERVAL>()
        .Field<&RateMeWindow::blockRateMeWindow>()
        .Method("ButtonRate", &RateMeWindow::ButtonRate)
        .Method("ButtonLater", &RateMeWindow::ButtonLater);
}

void RateMeWindow::Initialize() {
    HudWindow::Initialize();
    if (IAdvertisements::IsReady()) {
        IniRateMeWindow();
    } else {
        remoteValues = IAdvertisements::InitializationEvent.Add(this, &RateMeWindow::IniRateMeWindow);
    }
}

void RateMeWindow::IniRateMeWindow() {
    ENABLE_RATE_ME = RemoteValue::GetParameter("_GAME_RATE_ME_ENABLED", ENABLE_RATE_ME);
    FIRST_RATE_ME_POPUP_ATTEMPT =
        RemoteValue::GetParameter("_GAME_RATE_ME_FIRST_ATTEMPT", FIRST_RATE_ME_POPUP_ATTEMPT);
    RATE_ME_POPUP_ATTEMPT_INTERVAL =
        RemoteValue::GetParameter("_GAME_RATE_ME_ATTEMPT_INTERVAL", RATE_ME_POPUP_ATTEMPT_INTERVAL);
}

bool RateMeWindow::IsDueByMission() const {
    constexpr int32_t Never = -1;
    auto first = FIRST_RATE_ME_POPUP_ATTEMPT, interval = RATE_ME_POPUP_ATTEMPT_INTERVAL;
    if (first == Never || interval == Never || Rated || !ENABLE_RATE_ME) return false;
    auto since = int64_t{MissionProgress::CurrentMission} - first;
    if (since < 0) return false;
    return interval == 0 ? since == 0 : since % interval == 0;
}

bool RateMeWindow::CanShowRateMeWindow() {
    if (blockRateMeWindow || IAdvertisements::isInReview) return false;
    if (ForceShowRateMeWindow) return true;
    if (!IsDueByMission()) return false;
    ForceShowRateMeWindow = true;
    return true;
}

void RateMeWindow::ButtonRate() {
    if (auto binding = IAdvertisements::Instance()) binding->DisplayAppReviewPage();
    ButtonLater();
    Rated = true;
}

void RateMeWindow::ButtonLater() {
    if (Core::UI) Core::UI->HideWindow(WindowKey);
}

void RateMeWindow::OnWillShow() {
    ForceShowRateMeWindow = false;
    PlaySound("rate_me_show");
    HudWindow::OnWillShow();
    DrawOverAll(*this);
    AdBreaks::ResetInterval();
}

void RateMeWindow::OnShown() {
    HudWindow::OnShown();
    time.Take();
}

void RateMeWindow::OnHidden() {
    HudWindow::OnHidden();
    time.Release();
}

void RateMeWindow::OnDestroy() {
    HudWindow::OnDestroy();
    time.Release();
}

void RegisterRateMeWindow(TypeRegistry& types) {
    AddComponent<RateMeWindow, Veltrane::UI::HudWindow>(types, "Game.RateMeWindow");
}

}  // namespace Game
