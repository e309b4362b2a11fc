#pragma once

#include <memory>
#include <string>

#include "platform/core/Math.h"
#include "platform/core/OrderedMap.h"
#include "platform/core/Value.h"

namespace platform {

/// What a surface looks like. Shared by all that wear it, so a change shows on each of them; see
/// MeshView::OwnMaterial().
struct Material {
    std::string name;  ///< "paint", "glass": by it the game finds what it may colour anew
    Color color;       ///< as shown; alpha counts where it is see-through
    float gloss = 0;   ///< 0 is chalk, 1 a mirror
    float glow = 0;    ///< share of its colour that needs no light
    bool isSeeThrough = false;
    /// Whatever else the game keeps with it, by name. Nothing of it is painted.
    OrderedMap<std::string, Value> values{};
};

}  // namespace platform
