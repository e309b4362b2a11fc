#pragma once

#include "game/world/items/PlayerInventoryModule.h"

namespace Game {

/// Something that a player can do something with, for everybody.
template <class T>
class INetInteractable {
public:
    virtual ~INetInteractable() = default;
    virtual void OnServerInteract(T& who) = 0;
    virtual void OnClientInteract(T& who) = 0;
    virtual std::string GetInfoText() const = 0;
};

/// Something that lies there for whoever picks it up first.
class ItemDrop : public Networked, public INetInteractable<PlayerInventoryModule> {
public:
    static void Describe(TypeBuilder<ItemDrop>& type);

    Item item;
    int32_t amount = 0;

    /// For everybody; on the host only.
    static ItemDrop* Place(const Item& item, int32_t amount, const Vector3& position,
                           const Quaternion& rotation);
    static ItemDrop* Nearest(const Vector3& place, float reach);

    void OnServerInteract(PlayerInventoryModule&) override {}
    /// On the host. It stays when the bag is full.
    void OnClientInteract(PlayerInventoryModule& inventory) override;
    std::string GetInfoText() const override;

    void OnEnable() override;
    void OnDisable() override;
    void OnStart() override;

private:
    static inline Static<std::vector<ItemDrop*>> lying;
};

/// Puts a thing where it is, when the host's world begins.
class ItemSpawner : public Component {
public:
    static void Describe(TypeBuilder<ItemSpawner>& type);

    std::string itemSO;  ///< its name
    int32_t amount = 1;

    void OnStart() override;
    void OnDestroy() override;

private:
    void Place();
    Ref<ItemDrop> _spawned;
};

}  // namespace Game
