#include "game/world/companions/OutfitManager.h"

#include <algorithm>

#include "game/world/companions/Companion.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "platform/pictures/Picture.h"

namespace Game {

namespace {

constexpr const char* Default = "defaultOutfit";

}  // namespace

void OutfitItem::Describe(TypeBuilder<OutfitItem>& type) {
    type.Field<&OutfitItem::name>()
        .Field<&OutfitItem::outfitObject>()
        .Field<&OutfitItem::itemSO>()
        .Field<&OutfitItem::inventoryCharacterSprite>();
}

void OutfitManager::Describe(TypeBuilder<OutfitManager>& type) {
    type.Field<&OutfitManager::defaultOutfit>()
        .Field<&OutfitManager::outfits>()
        .Field<&OutfitManager::currentOutfitName>()
        .Field<&OutfitManager::defaultInventoryCharacterSprite>()
        .Field<&OutfitManager::inventoryModule>()
        .Method("CmdSetOutfit", &OutfitManager::CmdSetOutfit)
        .Method("RpcSetOutfit", &OutfitManager::RpcSetOutfit);
}

void OutfitManager::OnCreate() {
    if (!inventoryModule) inventoryModule = Find<PlayerInventoryModule>();
}

void OutfitManager::OnFrame() {
    if (worn != currentOutfitName) Wear();
    if (!inventoryModule || !Shows(*this)) return;
    auto item = inventoryModule->ItemIn(PlayerInventoryModule::OutfitSlot);
    if (!item) {
        if (currentOutfitName != Default) CmdSetOutfit(Default);
    } else if (dynamic_cast<const OutfitItemSO*>(item) && item->uniqueName != currentOutfitName) {
        CmdSetOutfit(item->uniqueName);
    }
}

/// Shows the outfit `currentOutfitName`. An unknown name changes nothing.
void OutfitManager::Wear() {
    worn = currentOutfitName;
    auto isDefault = worn == Default;
    if (!isDefault && std::ranges::find(outfits, worn, &OutfitItem::name) == outfits.end()) return;
    for (auto& outfit : outfits) {
        if (outfit.outfitObject) outfit.outfitObject->SetActive(!isDefault && outfit.name == worn);
    }
    if (defaultOutfit) defaultOutfit->SetActive(isDefault);
}

void RegisterOutfitManager(TypeRegistry& types) {
    types.Add<OutfitItem>("Game.OutfitItem");
    AddComponent<OutfitManager>(types, "Game.OutfitManager");
}

}  // namespace Game
