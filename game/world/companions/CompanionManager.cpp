#include "game/world/companions/CompanionManager.h"

#include <algorithm>

#include "game/world/companions/Companion.h"
#include "game/world/companions/PlayerInventoryModule.h"
#include "game/world/people/Player.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/scene/World.h"

namespace Game {

void CompanionItem::Describe(TypeBuilder<CompanionItem>& type) {
    type.Field<&CompanionItem::name>().Field<&CompanionItem::companionTemplate>();
}

void CompanionManager::Describe(TypeBuilder<CompanionManager>& type) {
    type.Field<&CompanionManager::companions>().Field<&CompanionManager::inventoryModule>();
}

void CompanionManager::OnCreate() {
    if (!inventoryModule) inventoryModule = Find<PlayerInventoryModule>();
}

void CompanionManager::OnFrame() {
    if (!inventoryModule) return;
    auto item = inventoryModule->ItemIn(PlayerInventoryModule::CompanionSlot);
    if (!item) {
        if (isCompanionInstantiated) CmdClearCompanion("", false);
        return;
    }
    auto player = Find<Player>();
    if (isCompanionInstantiated || !player || !player->isPlayer || !dynamic_cast<CompanionItemSO*>(item))
        return;
    constexpr Vector3 Beside{-2, 0, 0};
    CmdInstantiateCompanion(Owner(), "", item->uniqueName, Owner().Position() + Beside, Owner().Rotation());
}

void CompanionManager::CmdInstantiateCompanion(SceneObject& owner, const std::string& ownerName,
                                               const std::string& companionName, const Vector3& spawnPosition,
                                               const Quaternion& spawnRotation) {
    auto item = std::ranges::find(companions, companionName, &CompanionItem::name);
    if (isCompanionInstantiated || item == companions.end() || !item->companionTemplate) return;
    currentCompanionName = companionName;
    isCompanionInstantiated = true;
    auto object = World().Copy(*item->companionTemplate);
    object->SetPosition(spawnPosition);
    object->SetRotation(spawnRotation);
    if (auto companion = object->Find<Companion>()) {
        companion->owner = &owner;
        companion->ownerName = ownerName;
    }
    object->SetActive(true);
    EngineLog::Info(
        Format("Companion ''{0}'' of the player ''{1}'' has been spawned.", object->Name(), ownerName));
}

void CompanionManager::CmdClearCompanion(const std::string& companionName, bool isInstantiated) {
    currentCompanionName = companionName;
    isCompanionInstantiated = isInstantiated;
}

void RegisterCompanionManager(TypeRegistry& types) {
    types.Add<CompanionItem>("Game.CompanionItem");
    AddComponent<CompanionManager>(types, "Game.CompanionManager");
}

}  // namespace Game
