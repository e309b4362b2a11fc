#include "game/world/items/ItemSO.h"

#include <algorithm>
#include <map>
#include <set>

#include "game/base/LocalizeString.h"
#include "game/base/Static.h"
#include "game/world/items/Inventory.h"
#include "game/world/people/PlayerNutritionModule.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/core/TypeSource.h"
#include "platform/pictures/Picture.h"
#include "platform/resources/Resources.h"
#include "sdk/log/Log.h"

namespace Game {
namespace {

struct ItemFile {
    static void Describe(TypeBuilder<ItemFile>& type) { type.Field<&ItemFile::items>(); }
    std::vector<std::shared_ptr<ItemSO>> items;
};

using Registry = std::map<int32_t, std::shared_ptr<ItemSO>>;
Static<Registry> _itemSOs;
Static<std::vector<Registry>> formerItemSOs;  ///< kept because components may still point to them
Static<bool> isLoaded{false};
Static<std::shared_ptr<ConfigurationSO>> configuration;

}  // namespace

void DescribeType(TypeBuilder<ItemSO::Rarity>& type) {
    using enum ItemSO::Rarity;
    type.Row("None", None).Row("Common", Common).Row("Rare", Rare).Row("Unique", Unique);
}
void DescribeType(TypeBuilder<ItemSO::WeaponType>& type) {
    using enum ItemSO::WeaponType;
    type.Row("Item", Item)
        .Row("Handgun", Handgun)
        .Row("HeavyGun", HeavyGun)
        .Row("AssaultRifle", AssaultRifle);
}

void ItemSO::Describe(TypeBuilder<ItemSO>& type) {
    type.Field<&ItemSO::uniqueName>()
        .Field<&ItemSO::modelTemplate>()
        .Field<&ItemSO::sprite>()
        .Field<&ItemSO::stackSize>()
        .Field<&ItemSO::tooltipText>()
        .Field<&ItemSO::rarity>()
        .Field<&ItemSO::price>()
        .Field<&ItemSO::sellPrice>()
        .Field<&ItemSO::weaponType>();
}
void AmmoItemSO::Describe(TypeBuilder<AmmoItemSO>& type) { type.Field<&AmmoItemSO::damage>(); }
void CompanionItemSO::Describe(TypeBuilder<CompanionItemSO>& type) {
    type.Field<&CompanionItemSO::companionNote>();
}
void OutfitItemSO::Describe(TypeBuilder<OutfitItemSO>& type) { type.Field<&OutfitItemSO::outfitStyle>(); }
void UseableItemSO::Describe(TypeBuilder<UseableItemSO>& type) {
    type.Field<&UseableItemSO::cooldownInSeconds>().Field<&UseableItemSO::cooldownTag>();
}
void ConsumableItemSO::Describe(TypeBuilder<ConsumableItemSO>& type) {
    type.Field<&ConsumableItemSO::nutrition>().Field<&ConsumableItemSO::shelfLifeInSeconds>();
}
void WeaponItemSO::Describe(TypeBuilder<WeaponItemSO>& type) {
    type.Field<&WeaponItemSO::_requiredAmmo>()
        .Field<&WeaponItemSO::automatic>()
        .Field<&WeaponItemSO::_shotSound>();
}
void ConfigurationSO::Describe(TypeBuilder<ConfigurationSO>& type) {
    type.Field<&ConfigurationSO::itemDropTemplate>()
        .Field<&ConfigurationSO::commonColor>()
        .Field<&ConfigurationSO::rareColor>()
        .Field<&ConfigurationSO::uniqueColor>();
}

int32_t StableHash(std::string_view text) {
    uint32_t hash = 23;
    for (auto unit : ToUtf16(text)) hash = hash * 31 + unit;
    return static_cast<int32_t>(hash);
}

void ItemSO::Load() {
    isLoaded = true;
    auto file = Resources::Current().LoadSettings<ItemFile>("Game/Multiplayer/items");
    if (!file) return;
    Registry found;
    std::set<std::string> repeated;
    for (auto& item : file->items) {
        if (!item) continue;
        item->Validate();
        if (!found.emplace(StableHash(item->uniqueName), item).second) repeated.insert(item->uniqueName);
    }
    for (auto& name : repeated)
        EngineLog::Error("Multiple item scriptable objects with the name \"" + name + "\" have been found.");
    if (!repeated.empty()) return;
    Veltrane::Log::InfoFormat("{0} item scriptable objects have been loaded.", found.size());
    std::swap(*_itemSOs, found);
    if (!found.empty()) formerItemSOs->push_back(std::move(found));
}

const ItemSO* ItemSO::GetItemSO(int32_t hash) {
    if (!isLoaded) Load();
    auto found = _itemSOs->find(hash);
    return found == _itemSOs->end() ? nullptr : found->second.get();
}
const ItemSO* ItemSO::GetItemSO(const std::string& uniqueName) { return GetItemSO(StableHash(uniqueName)); }

void ItemSO::Validate() { stackSize = std::max(stackSize, 1); }

std::string ItemSO::Fill(std::string text) const {
    text = Replaced(text, "{NAME}", uniqueName);
    text = Replaced(text, "{PRICE}", std::to_string(price));
    return Replaced(text, "{SELL_PRICE}", std::to_string(sellPrice));
}

void ConsumableItemSO::Use(Inventory& inventory, size_t slot) const {
    if (slot < inventory.slots.size()) inventory.slots[slot].DecreaseBy(1);
}
void ConsumableItemSO::ApplyEffects(PlayerNutritionModule& player) const {
    constexpr int32_t Full = 100;
    player.value = std::min(player.value + nutrition, Full);
}
std::string ConsumableItemSO::Fill(std::string text) const {
    return Replaced(UseableItemSO::Fill(std::move(text)), "{NUTRITION}",
                    (nutrition > 0 ? "+" : "") + std::to_string(nutrition));
}

void WeaponItemSO::Use(Inventory& inventory, size_t) const {
    if (!_requiredAmmo.empty() && inventory.slots.size() > Inventory::AmmoSlot)
        --inventory.slots[Inventory::AmmoSlot].amount;
}
std::string WeaponItemSO::Fill(std::string text) const {
    return Replaced(UseableItemSO::Fill(std::move(text)), "{REQUIRED_AMMO}",
                    _requiredAmmo.empty() ? "Null" : _requiredAmmo);
}

const ConfigurationSO& ConfigurationSO::Instance() {
    if (!*configuration)
        configuration = Resources::Current().LoadSettings<ConfigurationSO>("Game/Multiplayer/configuration");
    if (!*configuration) configuration = std::make_shared<ConfigurationSO>();
    return **configuration;
}

Color ConfigurationSO::ColorOf(ItemSO::Rarity rarity) const {
    switch (rarity) {
        case ItemSO::Rarity::Common:
            return commonColor;
        case ItemSO::Rarity::Rare:
            return rareColor;
        case ItemSO::Rarity::Unique:
            return uniqueColor;
        default:
            return {0, 0, 0, 1};
    }
}

void RegisterItemSO(TypeRegistry& types) {
    types.Add<ItemSO>("Game.ItemSO");
    types.Add<AmmoItemSO, ItemSO>("Game.AmmoItemSO");
    types.Add<CompanionItemSO, ItemSO>("Game.CompanionItemSO");
    types.Add<OutfitItemSO, ItemSO>("Game.OutfitItemSO");
    types.Add<UseableItemSO, ItemSO>("Game.UseableItemSO");
    types.Add<ConsumableItemSO, UseableItemSO>("Game.ConsumableItemSO");
    types.Add<WeaponItemSO, UseableItemSO>("Game.WeaponItemSO");
}

}  // namespace Game
