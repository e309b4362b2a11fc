#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/Component.h"

namespace platform {
class Collider;
}

// Data for the tools that scenes are made with; the game does nothing with it.

namespace Game {

struct ColorKey {
    static void Describe(TypeBuilder<ColorKey>& type);
    float time = 0;  ///< 0 to 1
    Color color;
};

/// A ramp of colours to make a picture of.
struct RampAsset {
    static void Describe(TypeBuilder<RampAsset>& type);
    std::vector<ColorKey> gradient;
    int32_t size = 16;
    bool up = false, overwriteExisting = true;
};

/// Marks a zone in which the traffic gives way.
class YieldTriggerGizmo : public Component {
public:
    static void Describe(TypeBuilder<YieldTriggerGizmo>& type);
    Ref<Collider> m_collider;
};

}  // namespace Game
