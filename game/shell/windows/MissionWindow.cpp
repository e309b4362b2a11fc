#include "game/shell/windows/MissionWindow.h"

#include "game/base/FindWindow.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/missions/EventManager.h"
#include "game/missions/MissionController.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/shell/windows/DrawOver.h"
#include "game/shell/windows/PhoneHUD.h"
#include "game/shell/windows/Window_Confetti.h"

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
    Withdraw();
    Clear();
    SetActive(descriptionLabel, true);
    SetActive(okButton, true);
    SetActive(getRewardVideoMultiplierButton, false);
    SetActive(normalDiamondLabel, false);
    SetActive(videoDiamondLabel, false);
    if (missionDetails) {
        ShowTranslation(titleLabel, missionDetails->tittleTextKey);
        ShowPicture(picture, missionDetails->iconSprite);
        ShowText(descriptionLabel, missionDetails->GetDescription());
        SetActive(missionDetails->completedIcon, false);
        SetActive(missionDetails->icon, true);
    } else {
        ShowText(descriptionLabel, "Try to complete the mission");
    }
    Show();
}

// After a mission

void MissionWindow::ShowMissionSummary(bool completed) {
    Clear();
    SetActive(winTextLabel, true);
    ShowText(winTextLabel, GetSummaryText(completed));
    auto controller = MissionController::Ins->Get();
    if (auto details = controller ? controller->GetCurrentMissionDetails() : nullptr) {
        SetActive(details->completedIcon ? details->completedIcon : details->icon, true);
    }
    SetActive(okButton, false);
    Offer(completed, {.plainKey = getRewardButton,
                      .videoKey = getRewardVideoMultiplierButton,
                      .hand = tutorialHand,
                      .videoIcon = videoFreeContainer,
                      .plainLabels = normalRewardLabel,
                      .videoLabels = videoMultiplierRewardLabel,
                      .plainDiamonds = normalDiamondLabel,
                      .videoDiamonds = videoDiamondLabel,
                      .plainKeyEffect = getRewardButtonAnim,
                      .plainKeyColor = {0, 0, 0, 0.3f}});
    Show();
}

void MissionWindow::CountMission() {
    if (isWin) {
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
    return MissionRewards::GetMissionReward(multiplier * RewardMultiplier);
}

void MissionWindow::ProcessBackRequest() {
    if (okButton && okButton->IsActive()) {
        Hide();
    } else if (getRewardButton && getRewardButton->IsActive()) {
        ButtonNormal();
    }
}

// Drawing this window above the GameplayWindow and the PhoneHUD

void MissionWindow::Initialize() {
    FreeWindow::Initialize();
    windowShows = Core::UI->WindowWillShow().Add(this, [this](Veltrane::UI::IWindow& window) {
        if (dynamic_cast<PhoneHUD*>(&window) || dynamic_cast<GameplayWindow*>(&window)) GoOnTop();
    });
    HearOfVideos();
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
