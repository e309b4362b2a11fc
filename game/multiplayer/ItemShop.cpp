#include "game/multiplayer/ItemShop.h"

#include "game/base/Show.h"
#include "game/multiplayer/LocalVisitor.h"
#include "game/multiplayer/TPCameraController.h"
#include "game/world/props/Placing.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeSource.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

std::string RarityKey(const ItemSO& item) {
    return "rarity/" + TypeOf<ItemSO::Rarity>().Rows()[static_cast<size_t>(item.rarity)].name;
}

void ShopItem::Describe(TypeBuilder<ShopItem>& type) {
    type.Field<&ShopItem::itemNameText>()
        .Field<&ShopItem::itemRarityText>()
        .Field<&ShopItem::itemPriceText>()
        .Field<&ShopItem::itemImage>()
        .Field<&ShopItem::rarityImage>()
        .Field<&ShopItem::Scale>()
        .Method("SetUpItem", &ShopItem::SetUpItem)
        .Method("BuyItem", &ShopItem::BuyItem);
}

void ShopItem::SetUpItem() {
    if (!itemSO) return;
    ShowTranslation(itemNameText, "item/" + itemSO->uniqueName);
    ShowTranslation(itemRarityText, RarityKey(*itemSO));
    ShowText(itemPriceText, std::to_string(itemSO->price) + "$");
    ShowPicture(itemImage, itemSO->sprite);
    if (rarityImage) rarityImage->SetColor(ConfigurationSO::Instance().ColorOf(itemSO->rarity));
    Owner().SetLocalScale(Scale);
}

void ItemShop::Describe(TypeBuilder<ItemShop>& type) {
    type.Field<&ItemShop::items>()
        .Field<&ItemShop::shopItemUITemplate>()
        .Field<&ItemShop::shopItemsContent>();
}

void ItemShop::OnStart() {
    if (!shopItemUITemplate) return;
    for (auto& name : items) {
        auto definition = ItemSO::GetItemSO(name);
        if (!definition) {
            EngineLog::Warning("The shop has no '" + name + "'.");
            continue;
        }
        auto entry = CopyEntry(shopItemUITemplate, shopItemsContent.Get());
        entry->itemSO = definition;
        entry->SetUpItem();
        entry->Owner().SetActive(true);
    }
}

void ItemShopInteraction::Describe(TypeBuilder<ItemShopInteraction>& type) {
    type.Field<&ItemShopInteraction::interactUI>()
        .Field<&ItemShopInteraction::itemShopTitelUI>()
        .Field<&ItemShopInteraction::itemShopUI>()
        .Method("DisableItemShopUI", &ItemShopInteraction::DisableItemShopUI)
        .Method("LockCursor", &TPCameraController::LockCursor);
}

void ItemShopInteraction::DisableItemShopUI() {
    if (Core::UI) Core::UI->HideWindow(itemShopUI);
    TPCameraController::LockCursor(false);
}

void ItemShopInteraction::OnFrame() {
    if (itemShopTitelUI) TurnToCamera(*itemShopTitelUI);
    if (inTrigger && interactUI) TurnToCamera(*interactUI);
}

void ItemShopInteraction::OnInside(Collider& visitor) {
    auto visiting = inTrigger ? nullptr : LocalVisitor(visitor);
    if (!visiting) return;
    inTrigger = true;
    player = visiting;
    SetInShop(visiting, true);
    SetActive(interactUI, true);
    if (Core::UI) Core::UI->ShowWindow(itemShopUI);
}

void ItemShopInteraction::OnLeave(Collider& visitor) {
    if (LocalVisitor(visitor)) EndVisit();
}

/// Ends the visit here, because OnLeave isn't called when the zone is disabled.
void ItemShopInteraction::OnDisable() {
    if (inTrigger) EndVisit();
}

void ItemShopInteraction::EndVisit() {
    inTrigger = false;
    SetInShop(player.Get(), false);
    SetActive(interactUI, false);
    if (Core::UI) Core::UI->HideWindow(itemShopUI);
}

void RegisterItemShop(TypeRegistry& types) {
    AddComponent<ShopItem>(types, "Game.ShopItem");
    AddComponent<ItemShop>(types, "Game.ItemShop");
    AddComponent<ItemShopInteraction>(types, "Game.ItemShopInteraction");
}

}  // namespace Game
