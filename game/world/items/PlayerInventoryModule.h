#pragma once

#include "game/base/Static.h"
#include "game/world/items/Inventory.h"

namespace Game {

/// The inventory of a player's character, and whether the character has free hands to use it.
class PlayerInventoryModule : public Inventory {
public:
    static void Describe(TypeBuilder<PlayerInventoryModule>&) {}

    static inline Static<bool> ShootingAllowed{false};  ///< set by Player in each frame
    static inline Static<bool> inWeaponWheel{false}, inMenu{false};

    const ItemSO* ItemIn(size_t slot) const;  ///< null if the slot is empty

    bool inCar() const;  ///< in any vehicle, or getting in or out
    bool usesParachute = false, isAiming = false;
    bool inShop = false;  ///< in a shop or at a slot machine
    bool HasFreeHands() const { return !inCar() && !inShop && !usesParachute; }
};

}  // namespace Game
