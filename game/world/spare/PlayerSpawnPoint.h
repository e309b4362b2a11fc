#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"

namespace Game {

/// A zone that records whether the last object inside it was a person. When the person leaves, that isn't
/// reset.
class PlayerSpawnPoint : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<PlayerSpawnPoint>&) {}

    bool isPlayerInTrigger = false;

    void OnInside(Collider& other) override;
};

/// Marks the ground of a world.
class WorldGround : public Component {
public:
    static void Describe(TypeBuilder<WorldGround>&) {}
};

}  // namespace Game
