#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Picture;
}

namespace Game {

class PlayerInventoryModule;
struct ItemSO;

/// The outfit that belongs to an item.
struct OutfitItem {
    static void Describe(TypeBuilder<OutfitItem>& type);
    std::string name = "defaultOutfit";  ///< the item's uniqueName
    Ref<SceneObject> outfitObject;
    /// itemSO and inventoryCharacterSprite are notes for the scene's author. The game doesn't use them.
    std::shared_ptr<ItemSO> itemSO = {};
    std::shared_ptr<Picture> inventoryCharacterSprite = {};
};

/// Shows the outfit that belongs to the item in its character's outfit slot.
class OutfitManager : public Component {
public:
    static void Describe(TypeBuilder<OutfitManager>& type);

    Ref<SceneObject> defaultOutfit;  ///< shown while the outfit slot is empty
    std::vector<OutfitItem> outfits;
    std::string currentOutfitName = "defaultOutfit";
    std::shared_ptr<Picture> defaultInventoryCharacterSprite;
    Ref<PlayerInventoryModule> inventoryModule;  ///< if empty, the module on the same object is used

    void CmdSetOutfit(const std::string& outfitName) { RpcSetOutfit(outfitName); }
    void RpcSetOutfit(const std::string& outfitName) { currentOutfitName = outfitName; }

    void OnCreate() override;
    void OnFrame() override;

private:
    void Wear();

    std::string worn;
};

}  // namespace Game
