#pragma once

#include "game/base/Static.h"
#include "game/world/items/Inventory.h"

namespace Game {

/// What somebody carries, and whether he has his hands free for it.
class PlayerInventoryModule : public Inventory {
public:
    static void Describe(TypeBuilder<PlayerInventoryModule>&) {}

    static inline Static<bool> ShootingAllowed{false};  ///< the player character says so in every frame
    static inline Static<bool> inWeaponWheel{false}, inMenu{false};

    const ItemSO* ItemIn(size_t slot) const;  ///< none when it is empty

    bool inCar() const;  ///< in any vehicle, or just taking one
    bool usesParachute = false, isAiming = false;
    bool inShop = false;  ///< or at a slot machine
    bool HasFreeHands() const { return !inCar() && !inShop && !usesParachute; }
};

}  // namespace Game
