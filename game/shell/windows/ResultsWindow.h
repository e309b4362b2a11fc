#pragma once

#include <string>
#include <vector>

#include "game/Static.h"
#include "game/shell/neighbours/ZQPluginsBinding.h"
#include "platform/canvas/Image.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/HudWindow.h"

namespace Game {

class VideoMultiplierAnimationBase;
class Window_Confetti;

/// Tells how a mission ended and pays for it, once for each page: plainly, or many times over for a video.
///
///     asked for: the mission counts ─▶ shown ─▶ claimed by one of the two keys ─▶ hidden: the next mission
class ResultsWindow : public Veltrane::UI::HudWindow {
public:
    static void Describe(TypeBuilder<ResultsWindow>& type);

    static inline Static<bool> IsShown{false};
    static inline StaticEvent<> OnShowResultsWindowEvent;  ///< asked for, and again when it has appeared

    Ref<Window_Confetti> winParticles;
    Ref<SceneObject> winContainer, failContainer;
    Ref<TextBox> summaryTextLabel, failTextLabel;
    Ref<Veltrane::UI::Label> missionTimeLabel;  ///< its text has the time as {0}
    Ref<SceneObject> getRewardButton, getVideoRewardButton, tutorialHand, videoIcon;
    Ref<VideoMultiplierAnimationBase> videoMultiplierAnimation;
    std::vector<Ref<TextBox>> normalRewardLabels, videoMultiplierRewardLabels;
    Ref<TextBox> normalDiamondLabel, videoDiamondLabel;
    Ref<Image> missionIcon;
    float missionRewardVideoMultiplier = 3;  ///< follows the needle, when there is one

    bool isWin = false, noVideoButton = false, isBonusMission = false;

    void ShowResultPage(bool isWin);

    static float GetMissionReward(float multiplier);
    static float GetBonusMissionReward(int32_t lvl);
    static int32_t GetDiamondReward();
    static std::string GetSummaryText(bool missionCompleted);

    void ButtonNormal();
    void ButtonVideoAd();
    void AddVideoReward();
    void VideoAdCancelOrFail() {}

    void OnFrame() override;
    void OnDisable() override;

protected:
    void Initialize() override;
    void OnShown() override;
    void OnWillHide() override;
    void OnHidden() override;

private:
    float PlainReward() const;
    float VideoReward() const;
    void ShowMission();
    void OfferRewards();
    void OfferPlainRewardLater();
    void CountMission();
    void ShowDiamondReward();
    void Pay(float money, int32_t diamonds);

    int32_t page = 0;          ///< how many there have been
    bool isClaimed = false;    ///< the page has paid
    bool awaitsVideo = false;  ///< that it has asked for
    float shownVideoReward = 0;
    ScopedConnection videoWatched, videoRefused;
};

}  // namespace Game
