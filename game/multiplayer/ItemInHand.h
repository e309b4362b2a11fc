#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlayerInventoryModule;
struct ItemSO;

/// Shows what lies in the first slot of its character's inventory.
class ItemInHand : public Component {
public:
    static void Describe(TypeBuilder<ItemInHand>& type);

    std::string templates;  ///< folder with the item's look in a hand, named like its modelTemplate
    Ref<PlayerInventoryModule> inventoryModule;  ///< its own when it is not set

    void OnCreate() override;
    void OnFrame() override;

private:
    const ItemSO* shown = nullptr;
    Ref<SceneObject> look;
};

}  // namespace Game
