#pragma once

#include "game/base/Static.h"
#include "platform/core/Math.h"
#include "platform/scene/Component.h"

namespace platform {
class Camera;
}

namespace Game {

/// A tap that begins on something before a board is none on the board, until some frames after its end.
class GadsmePointerBlockHelper : public Component {
public:
    static void Describe(TypeBuilder<GadsmePointerBlockHelper>&) {}

    static inline Static<bool> blockGadsme{true};  ///< the game isn't running
    static inline StaticEvent<bool> IsPointerBlockEvent;

    WeakRef<Camera> gadsmeCamera;

    void EnableCheckingInput(bool state);

    void OnFrame() override;

private:
    bool IsSomethingBefore(Vector2 pixel) const;

    int32_t waitFramesToUnblockTouches = 0;
    bool isBlocked = false;
};

}  // namespace Game
