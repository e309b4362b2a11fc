#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

// Scenes name these; they do nothing.

namespace Game {

class PlayerInputState : public Component {
public:
    static void Describe(TypeBuilder<PlayerInputState>&) {}
    static inline Static<WeakRef<PlayerInputState>> Ins;  ///< nobody sets it
};

}  // namespace Game
