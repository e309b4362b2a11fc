#include "game/shell/windows/ResultsWindow.h"

#include "game/base/FindWindow.h"
#include "game/base/LocalizeString.h"
#include "game/base/MultiProjectTypeConfig.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/missions/EndOfMission.h"
#include "game/missions/EventManager.h"
#include "game/missions/MissionController.h"
#include "game/shell/windows/GameManager.h"
#include "game/shell/windows/MissionWindow.h"
#include "game/shell/windows/VideoMultiplierAnimation.h"
#include "game/shell/windows/Window_Confetti.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/Random.h"

namespace Game {
namespace {

/// The larger reward of a bonus mission is the price of seven levels of an upgrade: the next level, and this
/// many after it.
constexpr int32_t BonusVideoLevels = 6;

/// The time since the mission began, as "hh:mm:ss". Whole days are left out. Zero if the start is unknown or
/// the device's clock was set back.
std::string MissionTime() {
    using namespace std::chrono;
    DateTime start = MissionController::MissionStartTime;
    auto elapsed = Clock::Current().UtcNow().ticks - start.ticks;
    if (start == DateTime() || elapsed < Ticks::zero()) elapsed = Ticks::zero();
    hh_mm_ss time(floor<seconds>(elapsed) % days(1));
    return Format("{0:D2}:{1:D2}:{2:D2}", int32_t(time.hours().count()), int32_t(time.minutes().count()),
                  int32_t(time.seconds().count()));
}

}  // namespace

void ResultsWindow::Describe(TypeBuilder<ResultsWindow>& type) {
    type.Field<&ResultsWindow::winParticles>()
        .Field<&ResultsWindow::winContainer>()
        .Field<&ResultsWindow::failContainer>()
        .Field<&ResultsWindow::aboutMission>()
        .Field<&ResultsWindow::betweenMissions>()
        .Field<&ResultsWindow::summaryTextLabel>()
        .Field<&ResultsWindow::failTextLabel>()
        .Field<&ResultsWindow::missionTimeLabel>()
        .Field<&ResultsWindow::plainRewardPlace>()
        .Field<&ResultsWindow::getRewardButton>()
        .Field<&ResultsWindow::getVideoRewardButton>()
        .Field<&ResultsWindow::tutorialHand>()
        .Field<&ResultsWindow::videoIcon>()
        .Field<&ResultsWindow::videoMultiplierAnimation>()
        .Field<&ResultsWindow::normalRewardLabels>()
        .Field<&ResultsWindow::videoMultiplierRewardLabels>()
        .Field<&ResultsWindow::normalDiamondLabel>()
        .Field<&ResultsWindow::videoDiamondLabel>()
        .Field<&ResultsWindow::prize>()
        .Field<&ResultsWindow::prizeLabel>()
        .Field<&ResultsWindow::missionIcon>()
        .Field<&ResultsWindow::missionRewardVideoMultiplier>()
        .Method("ShowResultPage", &ResultsWindow::ShowResultPage)
        .Method("ButtonNormal", &ResultsWindow::ButtonNormal)
        .Method("ButtonVideoAd", &ResultsWindow::ButtonVideoAd);
}

void ResultsWindow::Initialize() {
    HudWindow::Initialize();
    HearOfVideos();
    ends = EndOfMission::OnEnded.Add(this, &ResultsWindow::Tell);
    deaths = GameState::OnDeathEnded.Add(this, &ResultsWindow::TellOfDeath);
}

// Rewards

float ResultsWindow::VideoReward() const {
    return isBonusMission ? GetBonusMissionReward(BonusVideoLevels)
                          : GetMissionReward(missionRewardVideoMultiplier);
}

float ResultsWindow::PlainReward() const {
    return isBonusMission ? GetBonusMissionReward(1) : GetMissionReward(1);
}

// The results page

/// Shows the results. Does nothing if the mission was lost and the window already shows a loss: the player
/// may lose a mission in several ways at once.
void ResultsWindow::Tell(bool hasWon) {
    auto isTold = !hasWon && !isWin && !IsHidden();
    if (!isTold) ShowResultPage(hasWon);
}

void ResultsWindow::TellOfDeath() {
    isAboutMission = MissionController::IsMissionInitialized;
    Tell(false);
    isAboutMission = true;
}

void ResultsWindow::ShowResultPage(bool hasWon) {
    if (!EndOfMission::Decide(hasWon)) return;
    auto missions = MissionController::Ins->Get();
    // After a failure, the scene reloads soon after the player has claimed the reward. If he fails once more
    // before that, don't show the results again.
    if (!hasWon && IsClaimed() && missions && missions->IsBeginningAnew()) return;
    // If the game was paused by a menu, end the pause: this window replaces the menu.
    if (auto manager = GameManager::Ins->Get()) manager->ResumeGame();
    GameState::AreResultsWon = isWin = hasWon;
    ShowMission();
    Offer(hasWon, {.plainKey = getRewardButton,
                   .videoKey = getVideoRewardButton,
                   .hand = tutorialHand,
                   .videoIcon = videoIcon,
                   .plainLabels = normalRewardLabels,
                   .videoLabels = videoMultiplierRewardLabels,
                   .plainDiamonds = normalDiamondLabel,
                   .videoDiamonds = videoDiamondLabel,
                   .plainKeyEffect = nullptr,
                   .plainKeyColor = {0, 0, 0, 0}});
    // If only the larger reward is offered, leave no room for the button of the plain one, so that the
    // remaining button is centred.
    SetActive(plainRewardPlace, !noVideoButton);
    shownVideoReward = VideoReward();
    if (missionTimeLabel) missionTimeLabel->SetParameter(0, MissionTime());

    // Close the mission's description if it is still open. Otherwise the mission couldn't start again until
    // the player closes it.
    if (auto about = FindWindow<MissionWindow>(); about && !about->IsHidden()) about->Hide();
    EndOfMission::OnResultsAwaited.Raise();
    Show();
    OnShowResultsWindowEvent.Raise();
    if (videoMultiplierAnimation) {
        // Hide the gauge in bonus missions, because it has no influence on their reward.
        ShowGauge(videoMultiplierAnimation->Owner(), !isBonusMission);
        videoMultiplierAnimation->PlayAnimation();
    }
    GameManager::IsGamePaused = true;
}

/// Shows or hides the gauge, and changes the window's height so that a hidden gauge leaves no gap.
void ResultsWindow::ShowGauge(SceneObject& gauge, bool isShown) {
    if (gauge.IsActiveSelf() == isShown) return;
    gauge.SetActive(isShown);
    auto page = gauge.Parent() ? gauge.Parent()->Find<Rectangle>() : nullptr;
    if (!page) return;
    auto room = Rectangle::Of(gauge).Size().y;
    page->SetSizeBeyondAnchors(page->SizeBeyondAnchors() + Vector2{0, isShown ? room : -room});
}

void ResultsWindow::ShowMission() {
    auto missions = MissionController::Ins->Get();
    auto details = missions ? missions->GetCurrentMissionDetails() : nullptr;
    isBonusMission = details && details->isBonusMission;
    if (details) ShowPicture(missionIcon, details->iconResultWindowSprite);
    ShowText(summaryTextLabel, GetSummaryText(isWin));
    SetActive(failTextLabel, !isWin);
    auto amount = isWin && missions ? missions->prize : 0;
    SetActive(prize, amount > 0);
    ShowText(prizeLabel, "+" + NumberText(amount));
    SetActive(winContainer, isWin);
    SetActive(failContainer, !isWin && isAboutMission);
    SetAllActive(aboutMission, isAboutMission);
    SetActive(betweenMissions, !isAboutMission);
}

void ResultsWindow::CountMission() {
    auto missions = MissionController::Ins->Get();
    SetActive(winParticles, isWin);
    if (!isWin) {
        if (missions) missions->MissionFail();
        return;
    }
    if (missions) missions->MissionCompleted();
    PlaySound("mission_completed");
    if (winParticles) winParticles->Show(4);
    EventManager::SendEventMissionCompleted(MissionController::CurrentMission);
}

bool ResultsWindow::ShowsDiamonds() const { return !MultiProjectTypeConfig::ItsProjectType({Variant42}); }

void ResultsWindow::OnLateFrame() {
    if (!videoMultiplierAnimation) return;
    missionRewardVideoMultiplier = videoMultiplierAnimation->GetMultiplierValue();
    auto reward = VideoReward();
    if (std::exchange(shownVideoReward, reward) != reward) ShowOnAll(videoMultiplierRewardLabels, reward);
}

void ResultsWindow::HoldVideoReward() {
    if (videoMultiplierAnimation) videoMultiplierAnimation->StopAnimation();
}

// Called when this window shows and hides

void ResultsWindow::OnShown() {
    IsShown = true;
    HudWindow::OnShown();
    OnShowResultsWindowEvent.Raise();
}

void ResultsWindow::OnWillHide() {
    IsShown = false;
    HudWindow::OnWillHide();
}

void ResultsWindow::OnHidden() {
    GameManager::IsGamePaused = false;
    IsShown = false;
    HudWindow::OnHidden();
}

void ResultsWindow::OnDisable() {
    IsShown = false;
    HudWindow::OnDisable();
}

void RegisterResultsWindow(TypeRegistry& types) {
    AddComponent<ResultsWindow, Veltrane::UI::HudWindow>(types, "Game.ResultsWindow");
}

}  // namespace Game
