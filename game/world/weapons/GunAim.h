#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Ref.h"
#include "platform/scene/Component.h"

namespace platform {
class Camera;
}

namespace Game {

/// Turns a gun towards the pointer, unless the pointer is too close to the edge of the screen.
class GunAim : public Component {
public:
    static void Describe(TypeBuilder<GunAim>& type);

    /// Widths of the strips along the screen's edges, in pixels. While the pointer is there, the gun doesn't
    /// turn.
    int32_t borderLeft = 0, borderRight = 0, borderTop = 0, borderBottom = 0;
    WeakRef<Camera> parentCamera;
    bool isOutOfBounds = false;

    bool GetIsOutOfBounds() const { return isOutOfBounds; }

    void OnStart() override;
    void OnFrame() override;
};

}  // namespace Game
