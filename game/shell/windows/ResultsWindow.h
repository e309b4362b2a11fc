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
///     ShowResultPage(): the mission counts ─▶ shown ─▶ reward claimed by a button ─▶ hidden: next mission
class ResultsWindow : public Veltrane::UI::HudWindow, public RewardPage {
public:
    ResultsWindow() : RewardPage(this, 2) {}
    static void Describe(TypeBuilder<ResultsWindow>& type);

    static constexpr auto& IsShown = GameState::AreResultsShown;
    static constexpr auto& OnShowResultsWindowEvent = GameState::OnShowResultsWindowEvent;

    Ref<Window_Confetti> winParticles;
    Ref<SceneObject> winContainer, failContainer;
    std::vector<Ref<SceneObject>> aboutMission;  ///< parts that say something about the mission
    /// Shows instead of aboutMission if the player dies while no mission runs.
    Ref<SceneObject> betweenMissions;
    Ref<TextBox> summaryTextLabel, failTextLabel;
    Ref<Veltrane::UI::Label> missionTimeLabel;  ///< its text contains the time as {0}
    Ref<SceneObject> plainRewardPlace;          ///< room for getRewardButton, which appears later
    Ref<SceneObject> getRewardButton, getVideoRewardButton, tutorialHand, videoIcon;
    Ref<VideoMultiplierAnimationBase> videoMultiplierAnimation;
    std::vector<Ref<TextBox>> normalRewardLabels, videoMultiplierRewardLabels;
    Ref<TextBox> normalDiamondLabel, videoDiamondLabel;
    Ref<SceneObject> prize;  ///< extra money for winning, paid with either reward
    Ref<TextBox> prizeLabel;
    Ref<Image> missionIcon;
    float missionRewardVideoMultiplier = 3;  ///< set by videoMultiplierAnimation, if there is one

    bool isBonusMission = false;

    void ShowResultPage(bool isWin);

    void OnLateFrame() override;  ///< after the gauge's needle has moved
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
