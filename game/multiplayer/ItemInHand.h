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

    std::string templates;  ///< folder of the models, ending with "/"; named as in ItemSO::modelTemplate
    Ref<PlayerInventoryModule> inventoryModule;  ///< null: the one on this object

    void OnCreate() override;
    void OnFrame() override;

private:
    const ItemSO* shown = nullptr;
    Ref<SceneObject> look;
};

}  // namespace Game
