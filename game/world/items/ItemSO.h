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

/// The definition of a kind of item, for example of a certain weapon. All definitions are in
/// assets/Game/Multiplayer/items.json, which is read at the first lookup.
struct ItemSO {
    enum class Rarity : int32_t { None, Common, Rare, Unique };
    enum class WeaponType : int32_t { Item, Handgun, HeavyGun, AssaultRifle };

    virtual ~ItemSO() = default;
    static void Describe(TypeBuilder<ItemSO>& type);

    std::string uniqueName;     ///< never change it: stored islands would lose all items of this kind
    std::string modelTemplate;  ///< path of the template with the item's 3D model
    std::shared_ptr<Picture> sprite;
    int32_t stackSize = 1;
    std::string tooltipText;  ///< translation key or text; Fill() replaces its placeholders
    Rarity rarity = Rarity::None;
    int32_t price = 0, sellPrice = 0;
    WeaponType weaponType = WeaponType::Item;

    static void Load();  ///< reads the file again; pointers to the old definitions remain valid
    static const ItemSO* GetItemSO(int32_t hash);  ///< null if there is none
    static const ItemSO* GetItemSO(const std::string& uniqueName);

    std::string GetTooltipText() const { return Fill(tooltipText); }  ///< not translated
    /// Replaces placeholders such as {NAME} and {PRICE} in a text by the item's values.
    virtual std::string Fill(std::string text) const;
    virtual void Validate();  ///< corrects invalid values from the file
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

    /// Only takes one item from the slot. For the item's effects, call ApplyEffects().
    void Use(Inventory& inventory, size_t slot) const override;
    void ApplyEffects(PlayerNutritionModule& player) const;
    std::string Fill(std::string text) const override;
};

struct WeaponItemSO : UseableItemSO {
    static void Describe(TypeBuilder<WeaponItemSO>& type);
    std::string _requiredAmmo;  ///< uniqueName of an AmmoItemSO; empty if it needs none
    bool automatic = false;
    std::string _shotSound;

    void Use(Inventory& inventory, size_t slot) const override;  ///< takes one shot from Inventory::AmmoSlot
    std::string Fill(std::string text) const override;
};

/// Settings for how all items look.
struct ConfigurationSO {
    static void Describe(TypeBuilder<ConfigurationSO>& type);
    static const ConfigurationSO& Instance();

    std::string itemDropTemplate;  ///< path of the template for items that lie in the world
    Color commonColor, rareColor, uniqueColor;

    Color ColorOf(ItemSO::Rarity rarity) const;
};

/// A hash of a text that, unlike std::hash, is the same in every program, so that it can be sent and stored.
int32_t StableHash(std::string_view text);

}  // namespace Game
