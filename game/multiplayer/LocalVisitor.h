#pragma once

#include "game/multiplayer/TPCharacterController.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "platform/physics/Collider.h"

namespace Game {

/// For zones that do something only for the local player, for example open a window. Returns the visitor's
/// object if it is the local player, otherwise null.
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
