#pragma once

#include <string>
#include <vector>

#include "game/base/GameState.h"
#include "game/shell/windows/RewardPage.h"
#include "platform/canvas/Image.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

class VideoMultiplierAnimationBase;
class Window_Confetti;

/// Shows how a mission ended, and pays the reward once: the plain one, or a multiple of it for a video.
///
///  1. ShowResultPage() counts the mission as won or lost, and shows the window.
///  2. The player claims a reward with one of the buttons.
///  3. The window hides, and the next mission is prepared.
class ResultsWindow : public Veltrane::UI::HudWindow, public RewardPage {
public:
    ResultsWindow() : RewardPage(this, 2) {}
    static void Describe(TypeBuilder<ResultsWindow>& type);

    static constexpr auto& IsShown = GameState::AreResultsShown;
    static constexpr auto& OnShowResultsWindowEvent = GameState::OnShowResultsWindowEvent;

    Ref<Window_Confetti> winParticles;
    Ref<SceneObject> winContainer, failContainer;
    std::vector<Ref<SceneObject>> aboutMission;  ///< parts of the window that describe the mission
    /// Shown instead of aboutMission when the player has died while no mission was running.
    Ref<SceneObject> betweenMissions;
    Ref<TextBox> summaryTextLabel, failTextLabel;
    Ref<Veltrane::UI::Label> missionTimeLabel;  ///< the time replaces {0} in its text
    Ref<SceneObject> plainRewardPlace;          ///< keeps room for getRewardButton, which appears later
    Ref<SceneObject> getRewardButton, getVideoRewardButton, tutorialHand, videoIcon;
    Ref<VideoMultiplierAnimationBase> videoMultiplierAnimation;
    std::vector<Ref<TextBox>> normalRewardLabels, videoMultiplierRewardLabels;
    Ref<TextBox> normalDiamondLabel, videoDiamondLabel;
    Ref<SceneObject> prize;  ///< extra money for winning, already paid when the window shows
    Ref<TextBox> prizeLabel;
    Ref<Image> missionIcon;
    float missionRewardVideoMultiplier = 3;  ///< taken from videoMultiplierAnimation, if not null

    bool isBonusMission = false;

    void ShowResultPage(bool isWin);

    void OnLateFrame() override;  ///< updates the larger reward after the gauge's needle has moved
    void OnDisable() override;

protected:
    void Initialize() override;
    void OnShown() override;
    void OnWillHide() override;
    void OnHidden() override;

private:
    float PlainReward() const override;
    float VideoReward() const override;
    void HoldVideoReward() override;
    void CountMission() override;
    bool ShowsDiamonds() const override;
    void Tell(bool hasWon);
    void TellOfDeath();
    void ShowMission();
    static void ShowGauge(SceneObject& gauge, bool isShown);

    float shownVideoReward = 0;
    bool isAboutMission = true;
    ScopedConnection ends, deaths;
};

}  // namespace Game
