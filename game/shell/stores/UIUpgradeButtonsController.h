#pragma once

#include <vector>

#include "game/base/Stored.h"
#include "platform/scene/SceneObject.h"
#include "sdk/effects/Effect.h"

namespace Game {

class UIUpgradeButton;

/// A row of upgrade buttons. Those that can be used shine one after another; when there is no money for any,
/// one of them costs a video.
class UIUpgradeButtonsController : public Component {
public:
    static void Describe(TypeBuilder<UIUpgradeButtonsController>& type);

    static inline const StoredInt UpgradeButtonTutorialIndex{"UpgradeButtonTutorialIndex"};
    static inline const StoredFlag IsTutorialCompleted{"IsUpgradeButtonsTutorialCompleted", FlagForm::One};

    std::vector<Ref<UIUpgradeButton>> upgradeButtons;
    std::vector<Ref<Veltrane::Effects::Effect>> upgradeButtonsEffects;  ///< of the buttons at the same places
    std::vector<Ref<SceneObject>> upgradeButtonsTutorial;               ///< one for each step

    bool allDisabled = false;  ///< there is no money for any

    void ShowTutorial();  ///< and money for a first upgrade
    void NextTutorial();
    void HideTutorial();

    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void OfferVideo();
    static Routine Highlight(UIUpgradeButtonsController& row);
    static Routine BeginTutorial(UIUpgradeButtonsController& row);
};

}  // namespace Game
