#pragma once

#include "game/base/Static.h"
#include "platform/physics/TouchListener.h"

namespace Game {

/// A boat that takes the player back to the city. Its object has a zone in which he has to stand.
class IslandBoat : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<IslandBoat>&) {}

    static inline Static<WeakRef<IslandBoat>> InReach;  ///< the boat beside the local player, or null

    void Leave();  ///< goes to the city, by the SceneDoor on the same object

    void OnEnter(Collider& visitor) override;
    void OnLeave(Collider& visitor) override;
};

}  // namespace Game
