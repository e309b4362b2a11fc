#pragma once

#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"

namespace platform {
class Picture;
}

namespace Game {

class Inventory;
class PlayerNutritionModule;

/// What something that one can carry is. Those that there are stand in assets/Game/Multiplayer/items.json,
/// which is read when somebody first asks for one.
struct ItemSO {
    enum class Rarity : int32_t { None, Common, Rare, Unique };
    enum class WeaponType : int32_t { Item, Handgun, HeavyGun, AssaultRifle };

    virtual ~ItemSO() = default;
    static void Describe(TypeBuilder<ItemSO>& type);

    std::string uniqueName;
    std::string modelTemplate;  ///< its path
    std::shared_ptr<Picture> sprite;
    int32_t stackSize = 1;
    std::string tooltipText;  ///< a translation's key, or the text itself; see GetTooltipText()
    Rarity rarity = Rarity::None;
    int32_t price = 0, sellPrice = 0;
    WeaponType weaponType = WeaponType::Item;

    static void Load();  ///< reads the file again; pointers to what was read before remain valid
    static const ItemSO* GetItemSO(int32_t hash);  ///< none for an unknown one
    static const ItemSO* GetItemSO(const std::string& uniqueName);

    std::string GetTooltipText() const { return Fill(tooltipText); }
    /// Puts what it is into a text: {NAME}, {PRICE} and the like.
    virtual std::string Fill(std::string text) const;
    virtual void Validate();  ///< what an author may have got wrong
};
void DescribeType(TypeBuilder<ItemSO::Rarity>& type);
void DescribeType(TypeBuilder<ItemSO::WeaponType>& type);

struct AmmoItemSO : ItemSO {
    static void Describe(TypeBuilder<AmmoItemSO>& type);
    float damage = 0;
};
struct CompanionItemSO : ItemSO {
    static void Describe(TypeBuilder<CompanionItemSO>& type);
    std::string companionNote;
};
struct OutfitItemSO : ItemSO {
    static void Describe(TypeBuilder<OutfitItemSO>& type);
    std::string outfitStyle;
};

struct UseableItemSO : ItemSO {
    static void Describe(TypeBuilder<UseableItemSO>& type);
    float cooldownInSeconds = 0;
    std::string cooldownTag;

    bool CanBeUsed(const Inventory& /*inventory*/, size_t /*slot*/) const { return false; }
    virtual void Use(Inventory& /*inventory*/, size_t /*slot*/) const {}
    void Validate() override { stackSize = 1; }
};

struct ConsumableItemSO : UseableItemSO {
    static void Describe(TypeBuilder<ConsumableItemSO>& type);
    int32_t nutrition = 0;
    float shelfLifeInSeconds = 0;

    void Use(Inventory& inventory, size_t slot) const override;  ///< one of them is gone
    void ApplyEffects(PlayerNutritionModule& player) const;
    std::string Fill(std::string text) const override;
};

struct WeaponItemSO : UseableItemSO {
    static void Describe(TypeBuilder<WeaponItemSO>& type);
    std::string _requiredAmmo;  ///< the name of an AmmoItemSO; empty: none
    bool automatic = false;
    std::string _shotSound;

    void Use(Inventory& inventory, size_t slot) const override;  ///< takes a shot from its slot
    std::string Fill(std::string text) const override;
};

/// How items are shown.
struct ConfigurationSO {
    static void Describe(TypeBuilder<ConfigurationSO>& type);
    static const ConfigurationSO& Instance();

    std::string itemDropTemplate;  ///< its path
    Color commonColor, rareColor, uniqueColor;

    Color ColorOf(ItemSO::Rarity rarity) const;
};

/// In wrapping 32-bit arithmetic, the same in every program.
int32_t StableHash(std::string_view text);

}  // namespace Game
