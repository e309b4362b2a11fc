#pragma once

#include "game/world/items/PlayerInventoryModule.h"

namespace Game {

/// Interface of objects in a shared game that a player can use.
template <class T>
class INetInteractable {
public:
    virtual ~INetInteractable() = default;
    virtual void OnServerInteract(T& who) = 0;
    virtual void OnClientInteract(T& who) = 0;
    virtual std::string GetInfoText() const = 0;
};

/// An item that lies on the ground. Any player can pick it up.
class ItemDrop : public Networked, public INetInteractable<PlayerInventoryModule> {
public:
    static void Describe(TypeBuilder<ItemDrop>& type);

    Item item;
    int32_t amount = 0;

    /// Creates a drop that all players see. Only the host may call this.
    static ItemDrop* Place(const Item& item, int32_t amount, const Vector3& position,
                           const Quaternion& rotation);
    static ItemDrop* Nearest(const Vector3& place, float reach);  ///< null if there is none within `reach`

    void OnServerInteract(PlayerInventoryModule&) override {}
    /// Moves the item into the inventory, or leaves it on the ground if there is no room. Called on the host
    /// only.
    void OnClientInteract(PlayerInventoryModule& inventory) override;
    std::string GetInfoText() const override;

    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

private:
    static inline Static<std::vector<ItemDrop*>> lying;
};

/// Creates an ItemDrop at its own position when the host starts the game.
class ItemSpawner : public Component {
public:
    static void Describe(TypeBuilder<ItemSpawner>& type);

    std::string itemSO;  ///< the item's name, for ItemSO::GetItemSO()
    int32_t amount = 1;

    void OnStart() override;
    void OnDestroy() override;

private:
    void Place();
    Ref<ItemDrop> _spawned;
};

}  // namespace Game
