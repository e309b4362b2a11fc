#include "game/multiplayer/ItemInHand.h"

#include "game/world/items/PlayerInventoryModule.h"
#include "platform/core/TypeSource.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace Game {

void ItemInHand::Describe(TypeBuilder<ItemInHand>& type) {
    type.Field<&ItemInHand::templates>().Field<&ItemInHand::inventoryModule>();
}

void ItemInHand::OnCreate() {
    if (!inventoryModule) inventoryModule = Find<PlayerInventoryModule>();
}

void ItemInHand::OnFrame() {
    auto item = inventoryModule ? inventoryModule->ItemIn(Inventory::HandSlot) : nullptr;
    if (item == shown) return;
    shown = item;
    if (look) look->Destroy();
    look = nullptr;
    if (!item) return;
    auto name = item->modelTemplate.substr(item->modelTemplate.rfind('/') + 1);
    auto original = Resources::Current().LoadTemplate(templates + name);
    if (!original) return;
    look = World().Copy(*original, &Owner());
    look->SetActive(true);
}

void RegisterItemInHand(TypeRegistry& types) { AddComponent<ItemInHand>(types, "Game.ItemInHand"); }

}  // namespace Game
