#pragma once

#include <vector>

#include "game/Static.h"
#include "game/shell/missions/MissionDetails.h"
#include "platform/canvas/TextBox.h"
#include "sdk/core/BackRequest.h"
#include "sdk/effects/Effect.h"
#include "sdk/ui/FreeWindow.h"

namespace Game {

class Window_Confetti;

/// Tells what the current mission is about and, where a scene wants that, how it ended and what it earned.
class MissionWindow : public Veltrane::UI::FreeWindow, public Veltrane::UI::IBackRequestHandler {
public:
    using MissionDetails = Game::MissionDetails;
    using MissionType = Game::MissionType;
    static void Describe(TypeBuilder<MissionWindow>& type);

    static inline Static<float> RewardMultiplier{1};

    std::vector<MissionDetails> missions;  ///< whose icons lie in this window
    Ref<TextBox> titleLabel, descriptionLabel, winTextLabel, failTextLabel;
    Ref<Image> picture;  ///< the one from the list of missions
    float missionRewardVideoMultiplier = 3;
    Ref<SceneObject> okButton, getRewardButton, getRewardVideoMultiplierButton;
    Ref<Veltrane::Effects::Effect> getRewardButtonAnim;
    std::vector<Ref<TextBox>> normalRewardLabel, videoMultiplierRewardLabel;
    Ref<TextBox> normalDiamondLabel, videoDiamondLabel;
    Ref<Window_Confetti> winConfetti;
    Ref<SceneObject> tutorialHand, videoFreeContainer;

    bool missionCompleted = false;
    bool noVideoButton = false;  ///< the key for the larger reward pays without a video

    void ShowCurrentMission(MissionDetails* missionDetails);  ///< none: a general text
    void ShowMissionSummary(bool missionCompleted);
    MissionDetails* GetMissionDetails(int32_t index);  ///< none when out of range
    float GetMissionReward(float multiplier) const;
    int32_t GetDiamondReward() const;

    void ButtonNormal();
    void ButtonVideoAd();
    void AddVideoReward();
    void VideoAdCancelOrFail() {}
    void ProcessBackRequest() override;

protected:
    void Initialize() override;
    void OnWillShow() override;

private:
    void GoOnTop();
    void Clear();
    void OfferPlainReward();
    void Count();
    bool Pay(float multiplier, int32_t diamondsFactor);
    static void GoOn();

    bool isPaid = false;
    bool awaitsVideo = false;  ///< this page asked for one
    ScopedConnection windowShows, videoWatched, videoRefused;
};

}  // namespace Game
