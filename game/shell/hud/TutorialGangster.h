#pragma once

#include "game/base/TutorialStep.h"

namespace Game {

/// Leads new players from the joystick tutorial to the first mission. In the first bonus mission, it teaches
/// how to upgrade the vehicle.
class TutorialGangster : public Component, public ITutorialStepReceiver {
public:
    static void Describe(TypeBuilder<TutorialGangster>& type);

    static inline const StoredFlag TutorialUpgradeVehicleButtonsShowed{"TutorialUpgradeVehicleButtonsShowed",
                                                                       FlagForm::One};
    static inline const StoredFlag TutorialMoneyGivenUpgradeVehicle{"TutorialMoneyGivenUpgradeVehicle",
                                                                    FlagForm::One};

    std::vector<Ref<SceneObject>> tutorialUpgradeVehicleButtons;

    void ShowTutorialStep(const std::string& stepName, float delay);
    void HideTutorialUpgradeVehicleButtons();

    void OnTutorialStepStart(const TutorialStep&) override {}
    void OnTutorialStepEnd(const TutorialStep& step) override;

    void OnCreate() override;
    void OnStart() override;

private:
    static Routine ShowLater(std::string stepName, float delay);
    void TeachUpgrading();
    static void GiveMoney();
};

}  // namespace Game
