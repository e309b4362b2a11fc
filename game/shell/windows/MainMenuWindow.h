#pragma once

#include <vector>

#include "game/base/Stored.h"
#include "game/shell/hud/UpgradePanel.h"
#include "platform/canvas/Button.h"
#include "platform/core/Routine.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// The main menu, with the ways to the game, the missions and the upgrades.
class MainMenuWindow : public Veltrane::UI::StandardWindow,
                       public UpgradePanel,
                       public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<MainMenuWindow>& type);

    static inline const StoredFlag StartFirstMissionTutorialShowed{"StartFirstMissionTutorialShowed",
                                                                   FlagForm::One};

    Ref<SceneObject> missionButtonAttentionIndicator;
    /// Hands that point at the button to press next: before the first mission, and before the first one that
    /// the player chooses himself.
    std::vector<Ref<SceneObject>> startFirstMissionTutorials, startNextMissionTutorials;
    Ref<Button> startButton;  ///< disabled while startFirstMissionTutorials show

    bool startFirstMissionTutorialShown = false;

    void StartGameplayButton();
    void ShowMissions();  ///< opens the MissionsWindow, which leads back here when it closes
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

    bool hasMissions = true;  ///< whether a mission was available when the menu opened
};

}  // namespace Game
