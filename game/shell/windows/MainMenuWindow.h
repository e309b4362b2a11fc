#pragma once

#include <vector>

#include "game/shell/values/Stored.h"
#include "platform/core/Routine.h"
#include "platform/scene/AuthoredCalls.h"
#include "sdk/core/BackRequest.h"
#include "sdk/effects/Effect.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// The way into the game, to the missions and to the upgrades.
class MainMenuWindow : public Veltrane::UI::StandardWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<MainMenuWindow>& type);

    static inline const StoredFlag StartFirstMissionTutorialShowed{"StartFirstMissionTutorialShowed",
                                                                   FlagForm::One};

    Ref<Veltrane::Effects::Effect> upgradeButtonsAnimation;  ///< of the panel with the upgrades
    Ref<SceneObject> missionButtonAttentionIndicator;
    std::vector<Ref<SceneObject>> startFirstMissionTutorials, startNextMissionTutorials;  ///< hands
    AuthoredCalls OnUpgradeButtonShowed, OnUpgradeButtonHidden;
    float showUpgradeButtonsAfterAttempts = 1;

    bool upgradeButtonState = false;
    bool startFirstMissionTutorialShown = false;

    void StartGameplayButton();
    void ShowFirstMissionTutorial();
    void HideFirstMissionTutorial();
    void ShowNextMissionTutorial();
    void HideNextMissionTutorial();
    void UpgradeButtonsState(bool state);
    void ProcessBackRequest() override {}

    void OnFrame() override;

protected:
    void OnWillShow() override;
    void OnShown() override;
    void OnWillHide() override;

private:
    static Routine LeadToNextMission(MainMenuWindow& menu);
    bool HasEnoughAttempts() const;

    ScopedConnection upgradesAway;
};

}  // namespace Game
