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

struct CompanionItem {
    static void Describe(TypeBuilder<CompanionItem>& type);
    std::string name = "Companion0";      ///< of the item that calls it
    Ref<SceneObject> companionTemplate;   ///< with a Companion
    std::shared_ptr<ItemSO> itemSO = {};  ///< for the author's eye: only the name counts
};

/// Calls the companion that belongs to the item in its character's companion slot. Another item changes
/// nothing until the slot has been empty.
class CompanionManager : public Component {
public:
    static void Describe(TypeBuilder<CompanionManager>& type);

    std::vector<CompanionItem> companions;
    Ref<PlayerInventoryModule> inventoryModule;  ///< its own when it is not set

    std::string currentCompanionName;
    bool isCompanionInstantiated = false;

    // Each Cmd does its work and tells its Rpc, as if others watched.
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
