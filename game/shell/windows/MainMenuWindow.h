#pragma once

#include <vector>

#include "game/base/Stored.h"
#include "game/shell/hud/UpgradePanel.h"
#include "platform/canvas/Button.h"
#include "platform/core/Routine.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// The way into the game, to the missions and to the upgrades.
class MainMenuWindow : public Veltrane::UI::StandardWindow,
                       public UpgradePanel,
                       public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<MainMenuWindow>& type);

    static inline const StoredFlag StartFirstMissionTutorialShowed{"StartFirstMissionTutorialShowed",
                                                                   FlagForm::One};

    Ref<SceneObject> missionButtonAttentionIndicator;
    std::vector<Ref<SceneObject>> startFirstMissionTutorials, startNextMissionTutorials;  ///< hands
    Ref<Button> startButton;  ///< waits while the first hands lead elsewhere

    bool startFirstMissionTutorialShown = false;

    void StartGameplayButton();
    void ShowMissions();  ///< which lead back here when they are closed
    void ShowFirstMissionTutorial();
    void HideFirstMissionTutorial();
    void ShowNextMissionTutorial();
    void HideNextMissionTutorial();
    void ProcessBackRequest() override {}

    void OnFrame() override;

protected:
    void OnWillShow() override;
    void OnShown() override;
    void OnWillHide() override;

private:
    void LeadToFirstMission(bool lead);
    static Routine LeadToNextMission(MainMenuWindow& menu);

    bool hasMissions = true;  ///< to take, as it was opened
};

}  // namespace Game
