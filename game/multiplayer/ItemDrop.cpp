#include "game/multiplayer/ItemDrop.h"

#include <algorithm>

#include "game/base/PlaceCopy.h"
#include "platform/core/EngineLog.h"
#include "platform/core/TypeSource.h"
#include "platform/network/Session.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"

namespace Game {

void ItemDrop::Describe(TypeBuilder<ItemDrop>& type) {
    type.Field<&ItemDrop::item>(Synchronised())
        .Field<&ItemDrop::amount>(Synchronised())
        .Method("OnClientInteract", [](ItemDrop& drop, const Ref<PlayerInventoryModule>& inventory) {
            if (inventory) drop.OnClientInteract(*inventory);
        });
}

ItemDrop* ItemDrop::Place(const Item& item, int32_t amount, const Vector3& position,
                          const Quaternion& rotation) {
    auto original = Resources::Current().LoadTemplate(ConfigurationSO::Instance().itemDropTemplate);
    auto copy = original ? CopyTo(*original, position, rotation) : nullptr;
    auto drop = copy ? copy->Find<ItemDrop>() : nullptr;
    if (!drop) throw ArgumentError("There is no template for things that lie about.");
    drop->item = item;
    drop->amount = amount;
    if (auto session = World::Current().FindAny<Session>()) session->Spawn(*copy, *original);
    copy->SetActive(true);
    return drop;
}

ItemDrop* ItemDrop::Nearest(const Vector3& place, float reach) {
    ItemDrop* nearest = nullptr;
    for (auto drop : *lying) {
        auto distance = (drop->Owner().Position() - place).Length();
        if (distance > reach) continue;
        nearest = drop;
        reach = distance;
    }
    return nearest;
}

void ItemDrop::OnEnable() { lying->push_back(this); }
void ItemDrop::OnDisable() { std::erase(*lying, this); }

void ItemDrop::OnStart() {
    auto definition = item.itemSO();
    if (!definition) return EngineLog::Warning("Something lies here that nobody knows.");
    auto original = Resources::Current().LoadTemplate(definition->modelTemplate);
    if (original) World().Copy(*original, &Owner())->SetActive(true);
}

void ItemDrop::OnClientInteract(PlayerInventoryModule& inventory) {
    if (!inventory.Add(item, amount)) return;
    amount = 0;
    Owner().SetActive(false);
}

std::string ItemDrop::GetInfoText() const {
    auto definition = item.itemSO();
    if (amount <= 0 || !definition) return "???";
    return amount == 1 ? definition->uniqueName
                       : definition->uniqueName + " (" + std::to_string(amount) + ")";
}

void ItemSpawner::Describe(TypeBuilder<ItemSpawner>& type) {
    type.Field<&ItemSpawner::itemSO>().Field<&ItemSpawner::amount>();
}

void ItemSpawner::OnStart() {
    if (auto session = World().FindAny<Session>()) session->WhenHosting(this, &ItemSpawner::Place);
}

void ItemSpawner::Place() {
    auto definition = ItemSO::GetItemSO(itemSO);
    if (!definition) return EngineLog::Warning("There is no item '" + itemSO + "' to put here.");
    auto food = dynamic_cast<const ConsumableItemSO*>(definition);
    auto isAlone = dynamic_cast<const UseableItemSO*>(definition) != nullptr;
    _spawned = ItemDrop::Place({itemSO, food ? food->shelfLifeInSeconds : 0},
                               isAlone ? 1 : std::max(amount, 1), Owner().Position(), Owner().Rotation());
}

void ItemSpawner::OnDestroy() {
    if (_spawned) _spawned->Owner().Destroy();
}

void RegisterItemDrop(TypeRegistry& types) {
    AddComponent<ItemDrop, Networked>(types, "Game.ItemDrop");
    AddComponent<ItemSpawner>(types, "Game.ItemSpawner");
}

}  // namespace Game
