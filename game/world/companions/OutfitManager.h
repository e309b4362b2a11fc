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

struct OutfitItem {
    static void Describe(TypeBuilder<OutfitItem>& type);
    std::string name = "defaultOutfit";  ///< of the item that stands for it
    Ref<SceneObject> outfitObject;
    std::shared_ptr<ItemSO> itemSO = {};  ///< for the author's eye, like the picture: only the name counts
    std::shared_ptr<Picture> inventoryCharacterSprite = {};
};

/// Shows what belongs to the item in its character's outfit slot.
class OutfitManager : public Component {
public:
    static void Describe(TypeBuilder<OutfitManager>& type);

    Ref<SceneObject> defaultOutfit;  ///< shown without an item
    std::vector<OutfitItem> outfits;
    std::string currentOutfitName = "defaultOutfit";
    std::shared_ptr<Picture> defaultInventoryCharacterSprite;
    Ref<PlayerInventoryModule> inventoryModule;  ///< its own when it is not set

    void CmdSetOutfit(const std::string& outfitName) { RpcSetOutfit(outfitName); }
    void RpcSetOutfit(const std::string& outfitName) { currentOutfitName = outfitName; }

    void OnCreate() override;
    void OnFrame() override;

private:
    void Wear();

    std::string worn;
};

}  // namespace Game
