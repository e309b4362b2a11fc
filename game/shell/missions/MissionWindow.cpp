#include "game/shell/missions/MissionWindow.h"

#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/missions/EventManager.h"
#include "game/shell/missions/MissionController.h"
#include "game/shell/neighbours/ZQPluginsBinding.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/shell/values/FindWindow.h"
#include "game/shell/values/Later.h"
#include "game/shell/values/RemoteValue.h"
#include "game/shell/values/ResourcesHUD.h"
#include "game/shell/values/Rounding.h"
#include "game/shell/values/Show.h"
#include "game/shell/windows/DrawOver.h"
#include "game/shell/windows/PhoneHUD.h"
#include "game/shell/windows/RateMeWindow.h"
#include "game/shell/windows/ResultsWindow.h"
#include "game/shell/windows/Window_Confetti.h"
#include "game/world/people/PlaySound.h"
#include "platform/canvas/Image.h"

namespace Game {

void MissionWindow::Describe(TypeBuilder<MissionWindow>& type) {
    type.Field<&MissionWindow::missions>()
        .Field<&MissionWindow::titleLabel>()
        .Field<&MissionWindow::picture>()
        .Field<&MissionWindow::descriptionLabel>()
        .Field<&MissionWindow::winTextLabel>()
        .Field<&MissionWindow::failTextLabel>()
        .Field<&MissionWindow::missionRewardVideoMultiplier>()
        .Field<&MissionWindow::okButton>()
        .Field<&MissionWindow::getRewardButton>()
        .Field<&MissionWindow::getRewardVideoMultiplierButton>()
        .Field<&MissionWindow::getRewardButtonAnim>()
        .Field<&MissionWindow::normalRewardLabel>()
        .Field<&MissionWindow::videoMultiplierRewardLabel>()
        .Field<&MissionWindow::normalDiamondLabel>()
        .Field<&MissionWindow::videoDiamondLabel>()
        .Field<&MissionWindow::winConfetti>()
        .Field<&MissionWindow::tutorialHand>()
        .Field<&MissionWindow::videoFreeContainer>()
        .Method("ButtonNormal", &MissionWindow::ButtonNormal)
        .Method("ButtonVideoAd", &MissionWindow::ButtonVideoAd)
        .Method("ShowMissionSummary", &MissionWindow::ShowMissionSummary);
}

MissionDetails* MissionWindow::GetMissionDetails(int32_t index) {
    return index >= 0 && index < std::ssize(missions) ? &missions[static_cast<size_t>(index)] : nullptr;
}

void MissionWindow::Clear() {
    ShowText(winTextLabel, "");
    ShowText(failTextLabel, "");
    ShowText(descriptionLabel, "");
    for (auto& mission : missions) mission.Disable();
    SetActive(tutorialHand, false);
    SetActive(getRewardButton, false);
    SetActive(winConfetti, false);
}

// Before a mission

void MissionWindow::ShowCurrentMission(MissionDetails* missionDetails) {
    Clear();
    SetActive(descriptionLabel, true);
    if (missionDetails) {
        ShowTranslation(titleLabel, missionDetails->tittleTextKey);
        ShowPicture(picture, missionDetails->iconSprite);
        ShowText(descriptionLabel, missionDetails->GetDescription());
        SetActive(okButton, true);
        SetActive(getRewardVideoMultiplierButton, false);
        SetActive(normalDiamondLabel, false);
        SetActive(videoDiamondLabel, false);
        SetActive(missionDetails->completedIcon, false);
        SetActive(missionDetails->icon, true);
    } else {
        ShowText(descriptionLabel, "Try to complete the mission");
    }
    Show();
}

// After one

void MissionWindow::ShowMissionSummary(bool completed) {
    missionCompleted = completed;
    isPaid = awaitsVideo = false;
    GameplayInterstitials::ResetInterval();
    Clear();
    SetActive(winTextLabel, true);
    ShowText(winTextLabel, ResultsWindow::GetSummaryText(completed));
    auto controller = MissionController::Ins->Get();
    if (auto details = controller ? controller->GetCurrentMissionDetails() : nullptr) {
        SetActive(details->completedIcon ? details->completedIcon : details->icon, true);
    }
    SetActive(okButton, false);
    noVideoButton = MissionController::CurrentMission == 0 && MissionController::PlayerMissionsAttempts <= 1;
    SetActive(videoFreeContainer, !noVideoButton);
    SetActive(tutorialHand, noVideoButton);
    if (!noVideoButton) OfferPlainReward();
    SetActive(getRewardVideoMultiplierButton, true);
    for (auto& label : normalRewardLabel) ShowNumber(label, WholePart(GetMissionReward(1)));
    for (auto& label : videoMultiplierRewardLabel) {
        ShowNumber(label, WholePart(GetMissionReward(missionRewardVideoMultiplier)));
    }
    Count();
    auto diamonds = GetDiamondReward();
    SetActive(normalDiamondLabel, diamonds > 0);
    SetActive(videoDiamondLabel, diamonds > 0);
    ShowNumber(normalDiamondLabel, diamonds);
    ShowNumber(videoDiamondLabel, 3 * diamonds);
    Show();
}

/// Later than the larger one, and dimmed.
void MissionWindow::OfferPlainReward() {
    bool isInReview = ZQPluginsBinding::isInReview;
    auto image = getRewardButton ? getRewardButton->Find<Image>() : nullptr;
    if (image) image->SetColor(isInReview ? Color{1, 1, 1, 1} : Color{0, 0, 0, 0.3f});
    auto delay = isInReview ? 0 : RemoteValue::GetParameter("_GAME_MISSION_GET_REWARD_BUTTON_DELAY", 2.0f);
    AfterSeconds(*this, delay, [](MissionWindow& window) {
        if (window.isPaid || (window.okButton && window.okButton->IsActiveSelf())) return;
        SetActive(window.getRewardButton, true);
        if (window.getRewardButtonAnim) window.getRewardButtonAnim->Play();
    });
}

/// For the chain of missions.
void MissionWindow::Count() {
    MissionController::PlayerMissionsAttempts = MissionController::PlayerMissionsAttempts + 1;
    if (missionCompleted) {
        MissionController::IsMissionInitialized = false;
        MissionController::CurrentMission = MissionController::CurrentMission + 1;
        PlaySound("mission_completed");
        if (winConfetti) {
            winConfetti->Owner().SetActive(true);
            winConfetti->Show(4);
        }
        EventManager::SendEventMissionCompleted(MissionController::CurrentMission);
    } else if (auto controller = MissionController::Ins->Get()) {
        controller->MissionFail();
    }
}

// Rewards

float MissionWindow::GetMissionReward(float multiplier) const {
    return ResultsWindow::GetMissionReward(multiplier * RewardMultiplier);
}
int32_t MissionWindow::GetDiamondReward() const { return ResultsWindow::GetDiamondReward(); }

/// Once for each page. False when that was before.
bool MissionWindow::Pay(float multiplier, int32_t diamondsFactor) {
    if (std::exchange(isPaid, true)) return false;
    ResourcesHUD::MoneyAmount += WholePart(GetMissionReward(multiplier));
    if (auto diamonds = GetDiamondReward()) ResourcesHUD::RedDiamondsAmount += diamondsFactor * diamonds;
    Hide();
    return true;
}

void MissionWindow::GoOn() {
    if (auto controller = MissionController::Ins->Get()) controller->StartNextMission(4);
}

void MissionWindow::ButtonNormal() {
    PlayClick();
    if (!Pay(1, 1)) return;
    auto isRatingDue = false;
    if (missionCompleted) {
        MissionController::afterCompletedMission = true;
        GoOn();
        auto rating = FindWindow<RateMeWindow>();
        isRatingDue = rating && rating->CanShowRateMeWindow();
    }
    auto binding = isRatingDue ? nullptr : ZQPluginsBinding::Instance();
    if (binding) binding->TryShowInterstitialByAdBreak(1);
    GameplayInterstitials::ResetInterval();
}

void MissionWindow::ButtonVideoAd() {
    PlayClick();
    if (isPaid) return;
    if (std::exchange(noVideoButton, false)) {
        if (Pay(missionRewardVideoMultiplier, 3) && missionCompleted) GoOn();
        return;
    }
    auto binding = ZQPluginsBinding::Instance();
    if (!binding || binding->IsVideoAwaited()) return;
    awaitsVideo = true;
    binding->ShowVideo(ZQPluginsBinding::BonusType::mission_completed_reward);
}

void MissionWindow::AddVideoReward() {
    if (!Pay(missionRewardVideoMultiplier, 3)) return;
    if (missionCompleted) MissionController::afterCompletedMission = true;
    GoOn();
    AchievementsWindow::Increase("ad-dict", 1);
    GameplayInterstitials::ResetInterval();
}

void MissionWindow::ProcessBackRequest() {
    if (okButton && okButton->IsActive()) {
        Hide();
    } else if (getRewardButton && getRewardButton->IsActive()) {
        ButtonNormal();
    }
}

// Above the game and the phone

void MissionWindow::Initialize() {
    FreeWindow::Initialize();
    windowShows = Core::UI->WindowWillShow().Add([this](Veltrane::UI::IWindow& window) {
        if (dynamic_cast<PhoneHUD*>(&window) || dynamic_cast<GameplayWindow*>(&window)) GoOnTop();
    });
    videoWatched = ZQPluginsBinding::OnVideoWatchedAction.Add([this](ZQPluginsBinding::BonusType bonus) {
        if (bonus == ZQPluginsBinding::BonusType::mission_completed_reward &&
            std::exchange(awaitsVideo, false))
            AddVideoReward();
    });
    videoRefused = ZQPluginsBinding::OnVideoRefusedAction.Add([this](auto) { awaitsVideo = false; });
}

void MissionWindow::OnWillShow() {
    FreeWindow::OnWillShow();
    GoOnTop();
}

void MissionWindow::GoOnTop() {
    DrawOver(*this, FindWindow<GameplayWindow>());
    DrawOver(*this, FindWindow<PhoneHUD>());
}

void RegisterMissionWindow(TypeRegistry& types) {
    AddComponent<MissionWindow, Veltrane::UI::FreeWindow>(types, "Game.MissionWindow");
}

}  // namespace Game
