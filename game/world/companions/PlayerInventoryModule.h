#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// What something that one can carry is.
struct ItemSO {
    virtual ~ItemSO() = default;
    static void Describe(TypeBuilder<ItemSO>& type);
    std::string uniqueName;
};
struct CompanionItemSO : ItemSO {
    static void Describe(TypeBuilder<CompanionItemSO>&) {}
};
struct OutfitItemSO : ItemSO {
    static void Describe(TypeBuilder<OutfitItemSO>&) {}
};

struct Item {
    static void Describe(TypeBuilder<Item>& type);
    std::shared_ptr<ItemSO> itemSO;  ///< none: the slot is empty
};

/// What somebody carries, and whether he has his hands free for it.
class PlayerInventoryModule : public Component {
public:
    static void Describe(TypeBuilder<PlayerInventoryModule>& type);

    static constexpr size_t OutfitSlot = 2, CompanionSlot = 3;
    static inline Static<bool> ShootingAllowed{false};  ///< the player character says so in every frame
    static inline Static<bool> inWeaponWheel{false}, inMenu{false};

    std::vector<Item> slots;
    ItemSO* ItemIn(size_t slot) const;  ///< none when it is empty

    bool inCar() const;  ///< in any vehicle, or just taking one
    bool usesParachute = false, isAiming = false;
};

}  // namespace Game
