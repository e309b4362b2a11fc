#include "game/world/companions/CompanionManager.h"

#include <algorithm>
#include <ranges>

#include "game/base/PlaceCopy.h"
#include "game/world/companions/Companion.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "sdk/log/Log.h"

namespace Game {

void CompanionItem::Describe(TypeBuilder<CompanionItem>& type) {
    type.Field<&CompanionItem::name>()
        .Field<&CompanionItem::companionTemplate>()
        .Field<&CompanionItem::itemSO>();
}

void CompanionManager::Describe(TypeBuilder<CompanionManager>& type) {
    type.Field<&CompanionManager::companions>()
        .Field<&CompanionManager::inventoryModule>()
        .Method("CmdInstantiateCompanion", &CompanionManager::CmdInstantiateCompanion)
        .Method("RpcInstantiateCompanion", &CompanionManager::RpcInstantiateCompanion)
        .Method("CmdClearCompanion", &CompanionManager::CmdClearCompanion)
        .Method("RpcClearCompanion", &CompanionManager::RpcClearCompanion);
}

void CompanionManager::OnCreate() {
    if (!inventoryModule) inventoryModule = Find<PlayerInventoryModule>();
}

void CompanionManager::OnFrame() {
    if (!inventoryModule || !Shows(*this)) return;
    auto item = inventoryModule->ItemIn(PlayerInventoryModule::CompanionSlot);
    if (!item) {
        if (isCompanionInstantiated) CmdClearCompanion("", false);
    } else if (!isCompanionInstantiated && dynamic_cast<const CompanionItemSO*>(item)) {
        constexpr Vector3 Beside{-2, 0, 0};
        CmdInstantiateCompanion(&Owner(), "", item->uniqueName, true, Owner().Position() + Beside,
                                Owner().Rotation());
    }
}

void CompanionManager::CmdInstantiateCompanion(const Ref<SceneObject>& owner, const std::string& ownerName,
                                               const std::string& companionName, bool isInstantiated,
                                               const Vector3& spawnPosition,
                                               const Quaternion& spawnRotation) {
    auto latestFirst = std::views::reverse(companions);
    auto item = std::ranges::find(latestFirst, companionName, &CompanionItem::name);
    if (isCompanionInstantiated || item == latestFirst.end() || !item->companionTemplate) return;
    auto object = CopyTo(*item->companionTemplate, spawnPosition, spawnRotation);
    object->SetActive(true);
    Veltrane::Log::InfoFormat("Companion ''{0}'' of the player ''{1}'' has been spawned.", object->Name(),
                              ownerName);
    RpcInstantiateCompanion(object->Find<Companion>(), owner, ownerName, companionName, isInstantiated);
}

void CompanionManager::RpcInstantiateCompanion(const Ref<Companion>& companion, const Ref<SceneObject>& owner,
                                               const std::string& ownerName, const std::string& companionName,
                                               bool isInstantiated) {
    if (companion) companion->Follow(owner, ownerName);
    currentCompanionName = companionName;
    isCompanionInstantiated = isInstantiated;
}

void CompanionManager::CmdClearCompanion(const std::string& companionName, bool isInstantiated) {
    RpcClearCompanion(companionName, isInstantiated);
}

/// The companion isn't destroyed here: it destroys itself when its owner's slot is empty.
void CompanionManager::RpcClearCompanion(const std::string& companionName, bool isInstantiated) {
    currentCompanionName = companionName;
    isCompanionInstantiated = isInstantiated;
}

void RegisterCompanionManager(TypeRegistry& types) {
    types.Add<CompanionItem>("Game.CompanionItem");
    AddComponent<CompanionManager>(types, "Game.CompanionManager");
}

}  // namespace Game
