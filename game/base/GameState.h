#pragma once

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/scene/Component.h"

namespace Game {

/// Variables that all modules of the game share. Most are set by windows and missions, but they are declared
/// here, because the other modules can't include the headers of windows and missions. Some windows and
/// missions have their own names for the same variables, for example GameManager::IsGamePaused.
struct GameState {
    static inline Static<bool> IsGamePaused{false};
    /// True while a menu or another window is open, or the player uses another program. Then nothing harms
    /// the player, and his opponents wait.
    static inline Static<bool> IsPlayerAway{false};
    static inline const StoredInt CurrentMission{"CurrentMission"};
    static inline Static<bool> hideIndicator{false};       ///< hides the arrow that shows the way
    static inline Static<bool> forceShowIndicator{false};  ///< shows the arrow even without a mission

    // The player's settings
    static inline const StoredFlag AudioEnabled{"AudioEnabled", FlagForm::One, true};
    static inline const StoredFlag VibrationEnabled{"VibrationEnabled", FlagForm::One, true};

    // Names of the weapons that the player has chosen. `gunStore` is the scene's window that sells guns. In a
    // scene without one, it is null, and the player can't shoot.
    static inline const StoredText EquipedMeleeWeaponName{"EquipedMeleeWeaponName", "fists"};
    static inline const StoredText EquipedGunName{"EquipedGunName"};
    static inline Static<WeakRef<Component>> gunStore;

    // The end of a mission
    static inline StaticEvent<> OnPlayerDied;  ///< raised as soon as the player dies: the mission has failed
    /// Raised some seconds after his death, when the results can be shown.
    static inline StaticEvent<> OnDeathEnded;
    static inline Static<bool> AreResultsShown{false}, AreResultsWon{false};
    /// Raised when the results window begins to open, and again when it is open.
    static inline StaticEvent<> OnShowResultsWindowEvent;

    /// True while the HUD points out the handcuff button, because the player is near the person whom the
    /// tutorial tells him to handcuff.
    static inline Static<bool> showTutorialHandcuffButton{false};
    /// Set while a TriggerGame zone wants the HUD to show the button with which the player leaves his
    /// vehicle.
    static inline Static<bool> showTutorialHandMovingOutVehicleButton{false};
    static inline const StoredFlag TutorialHandMovingOutVehicleButtonShowed{
        "GameplayWindow_TutorialHandMovingOutVehicleButtonShowed", FlagForm::One};
};

}  // namespace Game
