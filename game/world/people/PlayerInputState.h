#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

// This component does nothing. It exists because scenes contain it, and a scene with an unknown component
// can't be loaded.

namespace Game {

class PlayerInputState : public Component {
public:
    static void Describe(TypeBuilder<PlayerInputState>&) {}
    static inline Static<WeakRef<PlayerInputState>> Ins;  ///< always null
};

}  // namespace Game
