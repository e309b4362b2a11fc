#pragma once

#include "game/base/Namespaces.h"
#include "platform/render/PictureView.h"

namespace Game {

/// A ring that spreads on the water around a person who stands in it. It needs a PictureView on the same
/// object, which must be a child of the person's.
class Wading : public Component {
public:
    static void Describe(TypeBuilder<Wading>& type);

    float seconds = 1.6f;  ///< how long a ring lasts, until the next one begins
    float growth = 2.2f;   ///< final width, as a multiple of the first
    /// How far the ring has already spread at first, as a share of `seconds`. Several rings with different
    /// values follow each other.
    float start = 0;

    void OnStart() override;
    void OnLateFrame() override;

private:
    WeakRef<PictureView> ring;
    Vector2 size;     ///< size of a new ring
    float alpha = 1;  ///< opacity of a new ring
};

}  // namespace Game
