#pragma once

#include <vector>

#include "game/base/Stored.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

class UIMission;

/// The missions that there are to take: always the first one of the list.
class MissionsWindow : public Veltrane::UI::StandardWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<MissionsWindow>& type);

    static inline const StoredFlag ShowedFirstMissionTutorialStep2{"ShowedFirstMissionTutorialStep2",
                                                                   FlagForm::One};

    Ref<UIMission> uIMissionTemplate, firstuIMissionTemplate;
    Ref<SceneObject> uIMissionParent, panel;
    Ref<SceneObject> nothingLeft;  ///< what is said instead of missions
    Ref<SceneObject> tutorialOpenFirstMission, tutorialStartNextMission;  ///< hands

    std::vector<WeakRef<UIMission>> missions;

    void ShowFirstMissionTutorial();
    void HideFirstMissionTutorial();
    void ShowStartNextMissionTutorial();
    void HideStartNextMissionTutorial();
    void UpdateView();
    void ActivateMission(int32_t missionID);
    void ShowGameplayWindow();  ///< back into the game, with or without one, or into the menu
    void ProcessBackRequest() override { ShowGameplayWindow(); }
    void ShowFromMenu();
    void ShowBelow(Veltrane::UI::Window& offer);  ///< unseen: that leads into the game

protected:
    void OnWillShow() override;
    void OnWillHide() override;

private:
    bool isFromMenu = false, isBelowOffer = false;
    ScopedConnection offerHides;
};

}  // namespace Game
