#pragma once

#include <string>
#include <vector>

#include "game/world/items/ItemSO.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "platform/physics/TouchListener.h"

namespace Game {

std::string RarityKey(const ItemSO& item);  ///< translation key of the item's rarity

/// An entry in a shop's list. It only shows the item: buying isn't possible yet.
class ShopItem : public Component {
public:
    static void Describe(TypeBuilder<ShopItem>& type);

    const ItemSO* itemSO = nullptr;
    Ref<TextBox> itemNameText, itemRarityText, itemPriceText;
    Ref<Image> itemImage, rarityImage;
    Vector3 Scale{1, 1, 1};  ///< scale of the entry's object

    void SetUpItem();
    void BuyItem() {}
};

/// The list of items in a shop's window.
class ItemShop : public Component {
public:
    static void Describe(TypeBuilder<ItemShop>& type);

    std::vector<std::string> items;  ///< names, for ItemSO::GetItemSO()
    Ref<ShopItem> shopItemUITemplate;
    Ref<SceneObject> shopItemsContent;

    void OnStart() override;
};

/// Opens a shop's window when the local player enters the zone in front of the shop, and closes it when
/// he leaves. If he closes it himself, it stays closed until he enters the zone again.
class ItemShopInteraction : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<ItemShopInteraction>& type);

    Ref<SceneObject> interactUI;
    Ref<SceneObject> itemShopTitelUI;  ///< a sign that turns to the camera
    std::string itemShopUI;            ///< key of the shop's window
    bool inTrigger = false;

    void DisableItemShopUI();  ///< hides the window and releases the mouse pointer

    void OnDisable() override;
    void OnFrame() override;
    void OnInside(Collider& visitor) override;
    void OnLeave(Collider& visitor) override;

private:
    void EndVisit();

    WeakRef<SceneObject> player;  ///< the last visitor
};

}  // namespace Game
