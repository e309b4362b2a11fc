#pragma once

#include <vector>

#include "game/base/Stored.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

class UIMission;

/// Lists the available missions. The player can start only the first one.
class MissionsWindow : public Veltrane::UI::StandardWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<MissionsWindow>& type);

    static inline const StoredFlag ShowedFirstMissionTutorialStep2{"ShowedFirstMissionTutorialStep2",
                                                                   FlagForm::One};

    Ref<UIMission> uIMissionTemplate, firstuIMissionTemplate;
    Ref<SceneObject> uIMissionParent, panel;
    Ref<SceneObject> nothingLeft;  ///< message that shows if there are no missions
    Ref<SceneObject> tutorialOpenFirstMission, tutorialStartNextMission;  ///< hands that point at a mission

    std::vector<WeakRef<UIMission>> missions;

    void ShowFirstMissionTutorial();
    void HideFirstMissionTutorial();
    void ShowStartNextMissionTutorial();
    void HideStartNextMissionTutorial();
    void UpdateView();
    void ActivateMission(int32_t missionID);
    /// Goes back to the main menu if the list was opened there, and otherwise to the game.
    void ShowGameplayWindow();
    void ProcessBackRequest() override { ShowGameplayWindow(); }
    void ShowFromMenu();
    /// Keeps this window open but invisible while `offer`, a mission's description, is open above it. When
    /// `offer` closes, ShowGameplayWindow() is called.
    void ShowBelow(Veltrane::UI::Window& offer);

protected:
    void OnWillShow() override;
    void OnWillHide() override;

private:
    bool isFromMenu = false, isBelowOffer = false;
    ScopedConnection offerHides;
};

}  // namespace Game
