#pragma once

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/scene/Component.h"

namespace Game {

/// What everybody may ask about the game, also who is below the windows and missions that decide it. Those
/// have it under their own names too: GameManager::IsGamePaused.
struct GameState {
    static inline Static<bool> IsGamePaused{false};
    /// A menu has the player's attention: nobody harms him, and whoever fights or races him waits.
    static inline Static<bool> IsPlayerAway{false};
    static inline const StoredInt CurrentMission{"CurrentMission"};
    static inline Static<bool> hideIndicator{false};       ///< no arrow to the mission
    static inline Static<bool> forceShowIndicator{false};  ///< an arrow without a mission

    // The player's settings
    static inline const StoredFlag AudioEnabled{"AudioEnabled", FlagForm::One, true};
    static inline const StoredFlag VibrationEnabled{"VibrationEnabled", FlagForm::One, true};

    // The weapons that he has chosen. Guns are allowed only while the scene has a store for them.
    static inline const StoredText EquipedMeleeWeaponName{"EquipedMeleeWeaponName", "fists"};
    static inline const StoredText EquipedGunName{"EquipedGunName"};
    static inline Static<WeakRef<Component>> gunStore;

    // The end of a mission
    static inline StaticEvent<> OnPlayerDied;      ///< decides the mission
    static inline StaticEvent<> OnPlayerLiesDead;  ///< and now its results may come
    static inline Static<bool> AreResultsShown{false}, AreResultsWon{false};
    static inline StaticEvent<> OnShowResultsWindowEvent;  ///< asked for, and again when they have appeared

    // Tutorials that end when the player does what they show
    static inline Static<bool> showTutorialHandcuffButton{false};
    /// A place asks for the hand that shows how to get out.
    static inline Static<bool> showTutorialHandMovingOutVehicleButton{false};
    static inline const StoredFlag TutorialHandMovingOutVehicleButtonShowed{
        "GameplayWindow_TutorialHandMovingOutVehicleButtonShowed", FlagForm::One};
};

}  // namespace Game
