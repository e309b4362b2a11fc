#pragma once

#include <vector>

#include "game/base/Static.h"
#include "game/missions/MissionDetails.h"
#include "game/shell/windows/RewardPage.h"
#include "platform/canvas/TextBox.h"
#include "sdk/core/BackRequest.h"
#include "sdk/effects/Effect.h"
#include "sdk/ui/FreeWindow.h"

namespace Game {

class Window_Confetti;

/// Describes the current mission. In some scenes it also shows how the mission ended, and pays the reward.
class MissionWindow : public Veltrane::UI::FreeWindow,
                      public RewardPage,
                      public Veltrane::UI::IBackRequestHandler {
public:
    MissionWindow() : RewardPage(this, 1) {}
    using MissionDetails = Game::MissionDetails;
    using MissionType = Game::MissionType;
    static void Describe(TypeBuilder<MissionWindow>& type);

    static inline Static<float> RewardMultiplier{1};

    std::vector<MissionDetails> missions;  ///< missions with icons in this window, which Clear() hides
    Ref<TextBox> titleLabel, descriptionLabel, winTextLabel, failTextLabel;
    Ref<Image> picture;  ///< the mission's picture, as in the list of missions
    float missionRewardVideoMultiplier = 3;
    Ref<SceneObject> okButton, getRewardButton, getRewardVideoMultiplierButton;
    Ref<Veltrane::Effects::Effect> getRewardButtonAnim;
    std::vector<Ref<TextBox>> normalRewardLabel, videoMultiplierRewardLabel;
    Ref<TextBox> normalDiamondLabel, videoDiamondLabel;
    Ref<Window_Confetti> winConfetti;
    Ref<SceneObject> tutorialHand, videoFreeContainer;

    const bool& missionCompleted = isWin;  ///< whether the last summary was for a won mission

    void ShowCurrentMission(MissionDetails* missionDetails);  ///< if null, shows a general text
    void ShowMissionSummary(bool missionCompleted);
    MissionDetails* GetMissionDetails(int32_t index);  ///< null if the index is out of range
    float GetMissionReward(float multiplier) const;

    void ProcessBackRequest() override;

protected:
    void Initialize() override;
    void OnWillShow() override;

private:
    void GoOnTop();
    void Clear();
    float PlainReward() const override { return GetMissionReward(1); }
    float VideoReward() const override { return GetMissionReward(missionRewardVideoMultiplier); }
    void CountMission() override;

    ScopedConnection windowShows;
};

}  // namespace Game
