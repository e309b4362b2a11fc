#pragma once

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/scene/Component.h"

namespace Game {

/// The state of the game, for modules that can't use the windows and missions which set most of it. Some
/// of these have their own names for it, for example GameManager::IsGamePaused.
struct GameState {
    static inline Static<bool> IsGamePaused{false};
    /// True while a menu or another window is open. Then nothing harms the player, and his opponents wait.
    static inline Static<bool> IsPlayerAway{false};
    static inline const StoredInt CurrentMission{"CurrentMission"};
    static inline Static<bool> hideIndicator{false};       ///< hides the arrow that shows the way
    static inline Static<bool> forceShowIndicator{false};  ///< shows the arrow even without a mission

    // The player's settings
    static inline const StoredFlag AudioEnabled{"AudioEnabled", FlagForm::One, true};
    static inline const StoredFlag VibrationEnabled{"VibrationEnabled", FlagForm::One, true};

    // The weapons that the player has chosen. He can use guns only if `gunStore` is set.
    static inline const StoredText EquipedMeleeWeaponName{"EquipedMeleeWeaponName", "fists"};
    static inline const StoredText EquipedGunName{"EquipedGunName"};
    static inline Static<WeakRef<Component>> gunStore;

    // The end of a mission
    static inline StaticEvent<> OnPlayerDied;  ///< raised at once: the mission has failed
    static inline StaticEvent<> OnDeathEnded;  ///< raised some seconds later: the results can be shown
    static inline Static<bool> AreResultsShown{false}, AreResultsWon{false};
    /// Raised when the results window begins to open, and again when it is open.
    static inline StaticEvent<> OnShowResultsWindowEvent;

    // Set while a tutorial shows the player a button. Reset when he uses it.
    static inline Static<bool> showTutorialHandcuffButton{false};
    /// A zone wants the HUD to show which button gets the player out of his vehicle. See TriggerGame.
    static inline Static<bool> showTutorialHandMovingOutVehicleButton{false};
    static inline const StoredFlag TutorialHandMovingOutVehicleButtonShowed{
        "GameplayWindow_TutorialHandMovingOutVehicleButtonShowed", FlagForm::One};
};

}  // namespace Game
