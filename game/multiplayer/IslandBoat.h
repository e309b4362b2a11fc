#pragma once

#include "game/base/Static.h"
#include "platform/physics/TouchListener.h"

namespace Game {

/// Takes whoever stands beside it back to the city. Around it is a zone.
class IslandBoat : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<IslandBoat>&) {}

    static inline Static<WeakRef<IslandBoat>> InReach;

    void Leave();

    void OnEnter(Collider& visitor) override;
    void OnLeave(Collider& visitor) override;
};

}  // namespace Game
