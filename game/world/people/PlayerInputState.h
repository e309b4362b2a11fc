#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

// Scene files contain this component. It does nothing.

namespace Game {

class PlayerInputState : public Component {
public:
    static void Describe(TypeBuilder<PlayerInputState>&) {}
    static inline Static<WeakRef<PlayerInputState>> Ins;  ///< always null
};

}  // namespace Game
