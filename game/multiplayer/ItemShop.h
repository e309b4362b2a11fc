#pragma once

#include <string>
#include <vector>

#include "game/world/items/ItemSO.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "platform/physics/TouchListener.h"

namespace Game {

std::string RarityKey(const ItemSO& item);  ///< of its translation

/// An entry of a shop. Nobody can buy yet.
class ShopItem : public Component {
public:
    static void Describe(TypeBuilder<ShopItem>& type);

    const ItemSO* itemSO = nullptr;
    Ref<TextBox> itemNameText, itemRarityText, itemPriceText;
    Ref<Image> itemImage, rarityImage;
    Vector3 Scale{1, 1, 1};  ///< of the entry

    void SetUpItem();
    void BuyItem() {}
};

/// What a shop has, on its window.
class ItemShop : public Component {
public:
    static void Describe(TypeBuilder<ItemShop>& type);

    std::vector<std::string> items;  ///< their names
    Ref<ShopItem> shopItemUITemplate;
    Ref<SceneObject> shopItemsContent;

    void OnStart() override;
};

/// Opens a shop's window for who stands before it. Closed by hand, it stays so until he comes again.
class ItemShopInteraction : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<ItemShopInteraction>& type);

    Ref<SceneObject> interactUI;
    Ref<SceneObject> itemShopTitelUI;  ///< a board that turns to whoever looks
    std::string itemShopUI;            ///< the window's key
    bool inTrigger = false;

    void DisableItemShopUI();  ///< and the mouse is free again

    void OnDisable() override;
    void OnFrame() override;
    void OnInside(Collider& visitor) override;
    void OnLeave(Collider& visitor) override;

private:
    void EndVisit();

    WeakRef<SceneObject> player;  ///< who visits it
};

}  // namespace Game
