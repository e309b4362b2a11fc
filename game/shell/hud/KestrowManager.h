#pragma once

#include <string>
#include <vector>

#include "game/base/GameState.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class UIVirtualJoystick;
class VehicleSync;

/// The tutorial of the police game. It teaches the first drive, the joystick, the list of missions, and the
/// handcuffs when a suspect is near.
class KestrowManager : public Component {
public:
    static void Describe(TypeBuilder<KestrowManager>& type);

    static constexpr const char* FirstDrive = "FirstDrive";
    static constexpr const char* UseJoystick = "UseJoystick";
    static constexpr const char* MissionButton = "MissionButton";
    static constexpr const char* HandcuffButton = "HandcuffButton";
    static constexpr const char* None = "None";

    static inline Static<WeakRef<KestrowManager>> Instance;
    static constexpr auto& showTutorialHandcuffButton = GameState::showTutorialHandcuffButton;
    static inline const StoredText TutorialState{"TutorialState", FirstDrive};
    static bool IsTutorialActive();

    Ref<SceneObject> handcuffTarget;
    Ref<VehicleSync> tutorialFirstDriveCar;
    Ref<SceneObject> tutorialFirstDriveContainer, playerFirstTutorialPosition;
    std::vector<Ref<SceneObject>> tutorialUseJoystick, tutorialMissionButton, tutorialHandcuffButton;
    Ref<UIVirtualJoystick> joystick;
    bool characterSelected = false;
    float interval = 0.5f;  ///< seconds until the next check whether the suspect is near

    void ShowTutorial(const std::string& state);
    void HideTutorial(const std::string& state);
    void ShowTutorialDelay(const std::string& state, float delay);
    void ShowTutorialHandcuffButton(const Ref<SceneObject>& target);
    void HideTutorialHandcuffButton();
    void FirstDriveCarGetOutStage();  ///< allows the player to get out, and hides the arrow
    void EndFirstDrive();             ///< call when the player has got out or the car is gone
    bool CanShowTutorialHandcuffButton() const;

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    static Routine BeginFirstDrive(KestrowManager& self);
    static Routine TeachJoystick(KestrowManager& self);
    static Routine ShowLater(KestrowManager& self, std::string state, float delay);
    void HideHints();

    Routine showing;
};

}  // namespace Game
