#pragma once

#include "game/base/TutorialStep.h"

namespace Game {

/// After the joystick comes the first mission; in the first bonus mission, the upgrades of its vehicle.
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
