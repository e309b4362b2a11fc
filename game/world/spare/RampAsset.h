#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/Component.h"

namespace platform {
class Collider;
}

// Data of tools for making scenes. The game doesn't use it.

namespace Game {

struct ColorKey {
    static void Describe(TypeBuilder<ColorKey>& type);
    float time = 0;  ///< position in the gradient, 0 to 1
    Color color;
};

/// A color gradient from which a tool makes a picture.
struct RampAsset {
    static void Describe(TypeBuilder<RampAsset>& type);
    std::vector<ColorKey> gradient;
    int32_t size = 16;
    bool up = false, overwriteExisting = true;
};

/// Marks a zone in which traffic has to yield.
class YieldTriggerGizmo : public Component {
public:
    static void Describe(TypeBuilder<YieldTriggerGizmo>& type);
    Ref<Collider> m_collider;
};

}  // namespace Game
