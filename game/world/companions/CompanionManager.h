#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class Companion;
class PlayerInventoryModule;
struct ItemSO;

/// The companion that belongs to an item.
struct CompanionItem {
    static void Describe(TypeBuilder<CompanionItem>& type);
    std::string name = "Companion0";      ///< the item's uniqueName
    Ref<SceneObject> companionTemplate;   ///< has a Companion component
    std::shared_ptr<ItemSO> itemSO = {};  ///< not used by the game: a note for the scene's author
};

/// Creates the companion that belongs to the item in its character's companion slot. To get another
/// companion, the slot must first be emptied.
class CompanionManager : public Component {
public:
    static void Describe(TypeBuilder<CompanionManager>& type);

    std::vector<CompanionItem> companions;
    Ref<PlayerInventoryModule> inventoryModule;  ///< if empty, the module on the same object is used

    std::string currentCompanionName;
    bool isCompanionInstantiated = false;

    // In a network game, the host would run the Cmd functions, and the clients the Rpc functions. Here, the
    // Cmd functions call the Rpc functions directly: nothing is sent over the network.
    void CmdInstantiateCompanion(const Ref<SceneObject>& owner, const std::string& ownerName,
                                 const std::string& companionName, bool isInstantiated,
                                 const Vector3& spawnPosition, const Quaternion& spawnRotation);
    void RpcInstantiateCompanion(const Ref<Companion>& companion, const Ref<SceneObject>& owner,
                                 const std::string& ownerName, const std::string& companionName,
                                 bool isInstantiated);
    void CmdClearCompanion(const std::string& companionName, bool isInstantiated);
    void RpcClearCompanion(const std::string& companionName, bool isInstantiated);

    void OnCreate() override;
    void OnFrame() override;
};

}  // namespace Game
