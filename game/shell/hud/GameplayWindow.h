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

/// The controls and gauges around the game. Says in every frame which of them there are: for walking or
/// driving, for how far the player has got, and for what a tutorial allows.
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

    // Each of these may be missing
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
    Ref<Image> promptFace;  ///< who speaks
    Ref<TextBox> countLabel;
    Ref<SceneObject> newMissionAttentionDot;
    Ref<Veltrane::Effects::Effect> missionsButtonEffect;

    bool allowShowGarageButton = true, allowShowGetOUTButton = true, allowShowMissionsButton = true,
         allowHandcuffButton = true, allowMeleeBeatButton = true, allowWeaponButton = true;

    float moneyAmount = 0, redDiamondsAmount = 0, moneyVelocity = 0, redDiamondsVelocity = 0;  ///< as shown
    int32_t ticketsAmount = 0;
    int32_t currentMission = 0;

    void ShowMainMenuUI();  ///< the strips and the upgrades: all there is of a menu in scenes without one
    void HideMainMenuUI();
    void StartGameplayButton() { HideMainMenuUI(); }
    void UpgradeVehicleButtonState(bool state);
    void EnableVehicleSteering();
    void ShowTutorial();
    void ShowTutorialGirlPrompt(const std::string& messageKey);
    void HideTutorialGirlPrompt();
    void Warn(const std::string& messageKey);  ///< briefly: it no longer holds when he goes on
    /// What to do next. While the mission runs it is said again to who comes back from another window.
    void Say(std::string messageKey, std::shared_ptr<Picture> face);
    void ForgetWhatWasSaid();  ///< a mission's last hint is none for the next one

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
    void ShowLarge(const std::string& words);  ///< for a second
    void ShowControls(bool inVehicle, bool aiming);
    /// Shows the sign of the weapon that the player has under this name.
    void ShowWeapon(const Ref<Image>& icon, const std::string& name);
    void ShowHints(bool inVehicle);
    void ShowPrompt(const std::string& messageKey);
    void CountPrompts();
    void RepeatHint();
    void CountBalances();

    std::string hint;
    std::shared_ptr<Picture> hintFace;
    std::string prompt;       ///< what was said last
    float promptSeconds = 0;  ///< until that has been seen long enough
    float remarkSeconds = 0;  ///< likewise, before that goes on
    float countSeconds = 0;   ///< likewise
    ScopedConnection hints, remarks, counting, missionEnds;
};

/// Has nothing to show: takes the screen from other windows.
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
