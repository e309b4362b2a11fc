#pragma once

#include <vector>

#include "game/base/Stored.h"
#include "platform/scene/SceneObject.h"
#include "sdk/effects/Effect.h"

namespace Game {

class UIUpgradeButton;

/// A row of upgrade buttons. Buttons that can be used light up one after another. If the player can't afford
/// any upgrade, one of the buttons offers it for a video.
class UIUpgradeButtonsController : public Component {
public:
    static void Describe(TypeBuilder<UIUpgradeButtonsController>& type);

    static inline const StoredInt UpgradeButtonTutorialIndex{"UpgradeButtonTutorialIndex"};
    static inline const StoredFlag IsTutorialCompleted{"IsUpgradeButtonsTutorialCompleted", FlagForm::One};

    std::vector<Ref<UIUpgradeButton>> upgradeButtons;
    std::vector<Ref<Veltrane::Effects::Effect>> upgradeButtonsEffects;  ///< for the buttons of the same index
    std::vector<Ref<SceneObject>> upgradeButtonsTutorial;               ///< one object for each step

    bool allDisabled = false;  ///< whether the player can't afford any upgrade

    void ShowTutorial();  ///< also gives money for a first upgrade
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
