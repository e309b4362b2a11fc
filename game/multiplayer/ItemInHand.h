#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlayerInventoryModule;
struct ItemSO;

/// Shows the item that a character holds in his hand: the one in the first slot of his inventory.
class ItemInHand : public Component {
public:
    static void Describe(TypeBuilder<ItemInHand>& type);

    /// Folder of the models for the hand, ending with "/". Each has the same file name as the item's
    /// ItemSO::modelTemplate.
    std::string templates;
    Ref<PlayerInventoryModule> inventoryModule;  ///< if null, the one on this object is used

    void OnCreate() override;
    void OnFrame() override;

private:
    const ItemSO* shown = nullptr;
    Ref<SceneObject> look;
};

}  // namespace Game
