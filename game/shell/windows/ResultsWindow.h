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

/// Tells how a mission ended and pays for it, once for each page: plainly, or many times over for a video.
///
///     asked for: the mission counts ─▶ shown ─▶ claimed by one of the two keys ─▶ hidden: the next mission
class ResultsWindow : public Veltrane::UI::HudWindow, public RewardPage {
public:
    ResultsWindow() : RewardPage(this, 2) {}
    static void Describe(TypeBuilder<ResultsWindow>& type);

    static constexpr auto& IsShown = GameState::AreResultsShown;
    static constexpr auto& OnShowResultsWindowEvent = GameState::OnShowResultsWindowEvent;

    Ref<Window_Confetti> winParticles;
    Ref<SceneObject> winContainer, failContainer;
    std::vector<Ref<SceneObject>> aboutMission;  ///< what is told of the mission
    Ref<SceneObject> betweenMissions;            ///< instead, for who dies while none runs
    Ref<TextBox> summaryTextLabel, failTextLabel;
    Ref<Veltrane::UI::Label> missionTimeLabel;  ///< its text has the time as {0}
    Ref<SceneObject> plainRewardPlace;          ///< of its button, which comes later
    Ref<SceneObject> getRewardButton, getVideoRewardButton, tutorialHand, videoIcon;
    Ref<VideoMultiplierAnimationBase> videoMultiplierAnimation;
    std::vector<Ref<TextBox>> normalRewardLabels, videoMultiplierRewardLabels;
    Ref<TextBox> normalDiamondLabel, videoDiamondLabel;
    Ref<SceneObject> prize;  ///< for winning, paid in any case
    Ref<TextBox> prizeLabel;
    Ref<Image> missionIcon;
    float missionRewardVideoMultiplier = 3;  ///< follows the needle, when there is one

    bool isBonusMission = false;

    void ShowResultPage(bool isWin);

    void OnLateFrame() override;  ///< the needle has moved by then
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
