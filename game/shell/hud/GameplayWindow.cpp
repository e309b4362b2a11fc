#include "game/shell/hud/GameplayWindow.h"

#include <algorithm>
#include <cmath>

#include "game/base/LocalizeString.h"
#include "game/base/MultiProjectTypeConfig.h"
#include "game/base/Remark.h"
#include "game/base/Show.h"
#include "game/base/Smoothing.h"
#include "game/missions/Countdown.h"
#include "game/missions/EndOfMission.h"
#include "game/missions/MissionGenericRacing.h"
#include "game/missions/MissionProgress.h"
#include "game/missions/MissionStage.h"
#include "game/money/Balances.h"
#include "game/world/controls/GameInput.h"
#include "game/world/effects/EffectWrapper.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/weapons/Weapon.h"
#include "platform/core/Clock.h"

namespace Game {

using Veltrane::Effects::Effect;

namespace {

constexpr float PromptLength = 15;  // seconds for which a hint shows

void SetState(const Ref<EffectWrapper>& wrapper, bool state) {
    if (wrapper) wrapper->SetState(state);
}

/// Plays the effect again and again while `isWanted`, and otherwise resets it.
void Pulse(const Ref<Effect>& effect, bool isWanted) {
    if (!effect || effect->IsPlaying() == isWanted || !effect->IsActive()) return;
    if (isWanted) {
        effect->Play();
    } else {
        effect->SetProgress(0);
        effect->Stop();
    }
}

/// Lets the shown number run smoothly to the balance.
void Count(const Ref<TextBox>& label, float& shown, float& velocity, int32_t balance) {
    auto target = static_cast<float>(balance);
    if (!label || shown == target) return;
    shown = Smooth(shown, target, velocity, 0.3f, Clock::Current().Delta());
    // Near a large number, the last steps are too small for a float. Skip them.
    if (std::abs(shown - target) <= std::max(0.5f, target * 1e-5f)) {
        shown = target;
        velocity = 0;
    }
    ShowText(label, std::to_string(shown == target ? balance : std::lrint(shown)));
}

}  // namespace

void GameplayWindow::Describe(TypeBuilder<GameplayWindow>& type) {
    using T = GameplayWindow;
    type.Field<&T::getOUTButton>()
        .Field<&T::weaponButton>()
        .Field<&T::achievementsButton>()
        .Field<&T::garageButton>()
        .Field<&T::movingJoystick>()
        .Field<&T::shootingJoystick>()
        .Field<&T::meleeBeatButton>()
        .Field<&T::characterShopButton>()
        .Field<&T::handcuffButton>()
        .Field<&T::upgradeVehicleButton>()
        .Field<&T::steeringWheelHUD>()
        .Field<&T::showMainMenuWindowButton>()
        .Field<&T::healthBar>()
        .Field<&T::gunSign>()
        .Field<&T::meleeSign>()
        .Field<&T::moneyAmountLabel>()
        .Field<&T::redDiamondsAmountLabel>()
        .Field<&T::ticketsAmountLabel>()
        .Field<&T::upgradeButtonsAnimation>()
        .Field<&T::showUpgradeButtonsAnimation>()
        .Field<&T::showMainMenuUIButton>()
        .Field<&T::downPanelEffect>()
        .Field<&T::resourcesHUDEffect>()
        .Field<&T::tutorialHandMovingOutVehicleButton>()
        .Field<&T::tutorialHandOpenMissionWindowButton>()
        .Field<&T::tutorialHandcuffButton>()
        .Field<&T::tutorialHandcuffButtonEffect>()
        .Field<&T::tutorialGirlPromptContainer>()
        .Field<&T::tutorialGirlPromptLabel>()
        .Field<&T::promptFace>()
        .Field<&T::countLabel>()
        .Field<&T::newMissionAttentionDot>()
        .Field<&T::missionsButtonEffect>()
        .Field<&T::OnUpgradeButtonShowed>()
        .Field<&T::OnUpgradeButtonHidden>()
        .Field<&T::showUpgradeButtonsAfterAttempts>()
        .Field<&T::allowShowGarageButton>()
        .Field<&T::allowShowGetOUTButton>()
        .Field<&T::allowShowMissionsButton>()
        .Field<&T::allowHandcuffButton>()
        .Field<&T::allowMeleeBeatButton>()
        .Field<&T::allowWeaponButton>()
        .Method("ShowMainMenuUI", &T::ShowMainMenuUI)
        .Method("HideMainMenuUI", &T::HideMainMenuUI)
        .Method("StartGameplayButton", &T::StartGameplayButton)
        .Method("UpgradeButtonsState", &T::UpgradeButtonsState)
        .Method("EnableVehicleSteering", &T::EnableVehicleSteering)
        .Method("ShowTutorial", &T::ShowTutorial)
        .Method("ShowTutorialGirlPrompt", &T::ShowTutorialGirlPrompt)
        .Method("HideTutorialGirlPrompt", &T::HideTutorialGirlPrompt)
        .Method("UpgradeVehicleButtonState", &GameplayWindow::UpgradeVehicleButtonState);
}

void GameplayWindow::OnCreate() {
    StandardWindow::OnCreate();
    PlayerInteraction::PlayerInOutVehicleEvent.Add(this, &GameplayWindow::HandlePlayerInOutVehicle);
    SetActive(steeringWheelHUD, false);
    SetActive(tutorialHandMovingOutVehicleButton, false);
    SetActive(tutorialGirlPromptContainer, false);
    SetActive(countLabel, false);
}

void GameplayWindow::Initialize() {
    StandardWindow::Initialize();
    hints =
        MissionStage::OnHint.Add(this, [this](const std::string& key, const std::shared_ptr<Picture>& face) {
            key.empty() ? ForgetWhatWasSaid() : Say(key, face);
        });
    remarks = Remark::OnRemark.Add(this, &GameplayWindow::Warn);
    counting = Countdown::OnCount.Add(this, &GameplayWindow::ShowLarge);
    resultsAwaited = EndOfMission::OnResultsAwaited.Add(this, &GameplayWindow::ForgetWhatWasSaid);
    missionEnds = EndOfMission::OnLastStepDone.Add(this, [this] { HideWithoutTransition(); });
}

void EmptyWindow::Initialize() {
    StandardWindow::Initialize();
    resultsAwaited = EndOfMission::OnResultsAwaited.Add(this, [this] { Show(); });
}

void GameplayWindow::OnShown() {
    // The player may have got into a vehicle while this window was hidden.
    SetActive(steeringWheelHUD, PlayerInteraction::PlayerInVehicle());
    ShowMainMenuUI();
    // The player may have forgotten the hint while another window was open.
    if (!hint.empty() && MissionProgress::IsMissionInitialized) RepeatHint();
    StandardWindow::OnShown();
}

void GameplayWindow::OnWillHide() {
    HideMainMenuUI();
    StandardWindow::OnWillHide();
}

void GameplayWindow::ShowMainMenuUI() {
    SetState(downPanelEffect, true);
    SetState(resourcesHUDEffect, true);
    UpgradeButtonsState(true);
    SetState(showMainMenuUIButton, false);
}

void GameplayWindow::HideMainMenuUI() {
    SetState(downPanelEffect, false);
    SetState(resourcesHUDEffect, false);
    UpgradeButtonsState(false);
    SetState(showMainMenuUIButton, true);
}

void GameplayWindow::OnFrame() {
    currentMission = MissionProgress::CurrentMission;
    auto inVehicle = PlayerInteraction::PlayerInVehicle();
    auto input = GameInput::Ins->Get();
    ShowControls(inVehicle, input && input->aim);
    auto player = Player::Instance->Get();
    if (player && player->healthModule) ShowShare(healthBar, player->healthModule->normalizedCurrentHealth());
    CountBalances();
    ShowHints(inVehicle);
}

void GameplayWindow::ShowControls(bool inVehicle, bool aiming) {
    if (MultiProjectTypeConfig::MultiProjectType() == Variant42) {
        SetActive(getOUTButton, inVehicle && currentMission > 1);
        SetActive(showMainMenuWindowButton, currentMission > 1);
    } else {
        SetActive(getOUTButton, inVehicle && allowShowGetOUTButton);
    }
    // Seconds. In a race, the upgrade button shows only for this long. Later it would hide the road.
    constexpr float OfferedInRace = 10;
    UpgradeVehicleButtonState(MissionProgress::IsMissionInitialized &&
                              MissionGenericRacing::SecondsSinceStart() < OfferedInRace);
    auto hasFreeHands = !inVehicle && !aiming;
    SetActive(movingJoystick, !inVehicle);
    SetActive(shootingJoystick, !inVehicle && PlayerInventoryModule::ShootingAllowed);
    if (PlayerInventoryModule::ShootingAllowed) ShowWeapon(gunSign, GameState::EquipedGunName.Get());
    SetActive(meleeBeatButton, hasFreeHands && currentMission > 0 && allowMeleeBeatButton);
    if (hasFreeHands) ShowWeapon(meleeSign, GameState::EquipedMeleeWeaponName.Get());
    SetActive(weaponButton, !inVehicle && currentMission > 0 && allowWeaponButton);
    SetActive(achievementsButton, currentMission > 0);
    SetActive(garageButton, currentMission >= 2 && allowShowGarageButton);
    SetActive(characterShopButton, hasFreeHands && currentMission > 1);
    SetActive(handcuffButton, hasFreeHands && allowHandcuffButton && currentMission > 1);
}

void GameplayWindow::ShowWeapon(const Ref<Image>& icon, const std::string& name) {
    auto player = Player::Instance->Get();
    if (!player) return;
    auto isNamed = [&](auto& weapon) { return weapon && weapon->Owner().Name() == name; };
    auto found = std::ranges::find_if(player->weapons, isNamed);
    if (found != player->weapons.end() && (*found)->sign) ShowPicture(icon, (*found)->sign);
}

void GameplayWindow::ShowHints(bool inVehicle) {
    CountPrompts();
    if (countSeconds > 0 && (countSeconds -= Clock::Current().Delta()) <= 0) SetActive(countLabel, false);
    SetActive(tutorialHandMovingOutVehicleButton, inVehicle && showTutorialHandMovingOutVehicleButton &&
                                                      !TutorialHandMovingOutVehicleButtonShowed);
    auto isMissionRunning = static_cast<bool>(MissionProgress::IsMissionInitialized);
    SetActive(newMissionAttentionDot, !isMissionRunning);
    SetActive(missionsButtonEffect, allowShowMissionsButton);
    Pulse(missionsButtonEffect, !isMissionRunning);
    SetActive(tutorialHandcuffButton, GameState::showTutorialHandcuffButton);
    Pulse(tutorialHandcuffButtonEffect, GameState::showTutorialHandcuffButton);
}

void GameplayWindow::CountBalances() {
    Count(moneyAmountLabel, moneyAmount, moneyVelocity, Balances::MoneyAmount);
    Count(redDiamondsAmountLabel, redDiamondsAmount, redDiamondsVelocity, Balances::RedDiamondsAmount);
    if (ticketsAmountLabel && ticketsAmount != Balances::TicketsAmount) {
        ticketsAmount = Balances::TicketsAmount;
        ShowText(ticketsAmountLabel, std::to_string(ticketsAmount));
    }
}

void GameplayWindow::HandlePlayerInOutVehicle(bool playerIN) {
    if (playerIN) {
        CallLater("EnableVehicleSteering", 0.5f);
    } else {
        SetActive(steeringWheelHUD, false);
        CancelCalls("EnableVehicleSteering");
    }
}

void GameplayWindow::EnableVehicleSteering() { SetActive(steeringWheelHUD, true); }

void GameplayWindow::UpgradeVehicleButtonState(bool state) {
    SetActive(upgradeVehicleButton, state && MissionProgress::IsBonusMissionActive);
}

void GameplayWindow::ShowTutorial() {
    SetActive(tutorialHandOpenMissionWindowButton, !ShowedFirstMissionTutorialStep1);
}

void GameplayWindow::ShowTutorialGirlPrompt(const std::string& messageKey) {
    prompt = messageKey;
    promptSeconds = PromptLength;
    remarkSeconds = 0;
    ShowPrompt(messageKey);
}

void GameplayWindow::HideTutorialGirlPrompt() {
    SetActive(tutorialGirlPromptContainer, false);
    promptSeconds = remarkSeconds = 0;
}

void GameplayWindow::Warn(const std::string& messageKey) {
    ShowPrompt(messageKey);
    remarkSeconds = 4;
}

void GameplayWindow::ShowPrompt(const std::string& messageKey) {
    ShowTranslation(tutorialGirlPromptLabel, messageKey);
    SetActive(tutorialGirlPromptContainer, true);
}

/// Ends a remark or a hint whose time is over. After a remark, the interrupted hint shows again.
void GameplayWindow::CountPrompts() {
    auto& seconds = remarkSeconds > 0 ? remarkSeconds : promptSeconds;
    if (seconds <= 0 || (seconds -= Clock::Current().Delta()) > 0) return;
    promptSeconds > 0 ? ShowPrompt(prompt) : HideTutorialGirlPrompt();
}

void GameplayWindow::ShowLarge(const std::string& words) {
    ShowText(countLabel, words);
    SetActive(countLabel, true);
    countSeconds = 1;
}

void GameplayWindow::Say(std::string messageKey, std::shared_ptr<Picture> face) {
    hint = std::move(messageKey);
    hintFace = std::move(face);
    ShowPicture(promptFace, hintFace);
    ShowTutorialGirlPrompt(hint);
}

/// Shows the mission's hint again. If a remark is showing, the hint appears after it.
void GameplayWindow::RepeatHint() {
    if (remarkSeconds <= 0) return Say(hint, hintFace);
    prompt = hint;
    promptSeconds = PromptLength;
}

void GameplayWindow::ForgetWhatWasSaid() {
    hint.clear();
    HideTutorialGirlPrompt();
}

void GameplayWindow::OnTutorialStepStart(const TutorialStep& step) {
    if (step.name == TutorialStep::UseJoystick) allowShowMissionsButton = false;
    if (step.name == TutorialStep::TakeFirstMission) allowShowMissionsButton = true;
}

void GameplayWindow::OnTutorialStepEnd(const TutorialStep& step) {
    if (step.name == TutorialStep::UseJoystick || step.name == TutorialStep::TakeFirstMission)
        allowShowMissionsButton = true;
}

void RegisterGameplayWindow(TypeRegistry& types) {
    AddComponent<GameplayWindow, Veltrane::UI::StandardWindow>(types, "Game.GameplayWindow");
    AddComponent<EmptyWindow, Veltrane::UI::StandardWindow>(types, "Game.EmptyWindow");
}

}  // namespace Game
