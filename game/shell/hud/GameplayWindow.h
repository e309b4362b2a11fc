#pragma once

#include "game/base/GameState.h"
#include "game/base/TutorialStep.h"
#include "game/shell/hud/UpgradePanel.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

class EffectWrapper;

/// The buttons, joysticks and gauges on the screen during the game. In each frame it shows those that fit:
/// for walking or driving, for the player's progress in the game, and for the current tutorial.
class GameplayWindow : public Veltrane::UI::StandardWindow,
                       public UpgradePanel,
                       public ITutorialStepReceiver,
                       public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<GameplayWindow>& type);

    static constexpr auto& showTutorialHandMovingOutVehicleButton =
        GameState::showTutorialHandMovingOutVehicleButton;
    static constexpr auto& TutorialHandMovingOutVehicleButtonShowed =
        GameState::TutorialHandMovingOutVehicleButtonShowed;
    static inline const StoredFlag ShowedFirstMissionTutorialStep1{"ShowedFirstMissionTutorialStep1",
                                                                   FlagForm::One};

    // References to parts that the scene doesn't have are null.
    Ref<SceneObject> getOUTButton, weaponButton, achievementsButton, garageButton, movingJoystick,
        shootingJoystick, meleeBeatButton, characterShopButton, handcuffButton, upgradeVehicleButton,
        steeringWheelHUD, showMainMenuWindowButton;
    Ref<Image> healthBar;
    Ref<Image> gunSign;    ///< icon on the shooting joystick: the gun in use
    Ref<Image> meleeSign;  ///< icon on the beat button: the fists, bat or knife in use
    Ref<TextBox> moneyAmountLabel, redDiamondsAmountLabel, ticketsAmountLabel;
    Ref<EffectWrapper> showMainMenuUIButton, downPanelEffect, resourcesHUDEffect;
    Ref<SceneObject> tutorialHandMovingOutVehicleButton, tutorialHandOpenMissionWindowButton,
        tutorialHandcuffButton, tutorialGirlPromptContainer;
    Ref<Veltrane::Effects::Effect> tutorialHandcuffButtonEffect;
    Ref<TextBox> tutorialGirlPromptLabel;
    Ref<Image> promptFace;  ///< portrait of the person who gives the hint
    Ref<TextBox> countLabel;
    Ref<SceneObject> newMissionAttentionDot;
    Ref<Veltrane::Effects::Effect> missionsButtonEffect;

    bool allowShowGarageButton = true, allowShowGetOUTButton = true, allowShowMissionsButton = true,
         allowHandcuffButton = true, allowMeleeBeatButton = true, allowWeaponButton = true;

    /// Balances that the labels show. They change smoothly until they equal the real ones.
    float moneyAmount = 0, redDiamondsAmount = 0, moneyVelocity = 0, redDiamondsVelocity = 0;
    int32_t ticketsAmount = 0;
    int32_t currentMission = 0;

    /// Shows the lower panel, the balances and the upgrades. Scenes without a MainMenuWindow use these parts
    /// as their main menu.
    void ShowMainMenuUI();
    void HideMainMenuUI();
    void StartGameplayButton() { HideMainMenuUI(); }
    void UpgradeVehicleButtonState(bool state);
    void EnableVehicleSteering();
    void ShowTutorial();
    void ShowTutorialGirlPrompt(const std::string& messageKey);
    void HideTutorialGirlPrompt();
    void Warn(const std::string& messageKey);  ///< shows a remark for 4 seconds, then the hint again
    /// Shows a hint on what to do next. During a mission, the hint shows again when the player comes back
    /// from another window.
    void Say(std::string messageKey, std::shared_ptr<Picture> face);
    /// Hides the hint and doesn't show it again. Called when the mission ends.
    void ForgetWhatWasSaid();

    void OnTutorialStepStart(const TutorialStep& step) override;
    void OnTutorialStepEnd(const TutorialStep& step) override;
    void ProcessBackRequest() override {}

    void OnCreate() override;
    void OnFrame() override;

protected:
    void Initialize() override;
    void OnShown() override;
    void OnWillHide() override;

private:
    void HandlePlayerInOutVehicle(bool playerIN);
    void ShowLarge(const std::string& words);  ///< shows them in countLabel for one second
    void ShowControls(bool inVehicle, bool aiming);
    /// Shows the icon of the weapon with this name, if the player has it.
    void ShowWeapon(const Ref<Image>& icon, const std::string& name);
    void ShowHints(bool inVehicle);
    void ShowPrompt(const std::string& messageKey);
    void CountPrompts();
    void RepeatHint();
    void CountBalances();

    std::string hint;  ///< translation key of the last text from Say(); empty after ForgetWhatWasSaid()
    std::shared_ptr<Picture> hintFace;
    std::string prompt;       ///< translation key of the text that shows again after a remark
    float promptSeconds = 0;  ///< seconds until the hint disappears
    float remarkSeconds = 0;  ///< seconds until the remark disappears; the hint's time stands still meanwhile
    float countSeconds = 0;   ///< seconds until countLabel disappears
    ScopedConnection hints, remarks, counting, resultsAwaited, missionEnds;
};

/// An empty window. It replaces other windows until the results of a mission appear.
class EmptyWindow : public Veltrane::UI::StandardWindow, public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<EmptyWindow>&) {}
    void ProcessBackRequest() override {}

protected:
    void Initialize() override;

private:
    ScopedConnection resultsAwaited;
};

}  // namespace Game
