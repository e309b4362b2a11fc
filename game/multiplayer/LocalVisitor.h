#pragma once

#include "game/multiplayer/TPCharacterController.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "platform/physics/Collider.h"

namespace Game {

/// Who came into a zone, when he is this program's own player: what opens for one stays shut for his friends.
inline SceneObject* LocalVisitor(const Collider& visitor) {
    auto& object = visitor.Owner();
    auto walker = object.Tag() == "Player" ? object.Find<TPCharacterController>() : nullptr;
    return walker && walker->IsEnabled() && walker->IsMine() ? &object : nullptr;
}

inline void SetInShop(SceneObject* player, bool value) {
    auto inventory = player ? player->Find<PlayerInventoryModule>() : nullptr;
    if (inventory) inventory->inShop = value;
}

}  // namespace Game
