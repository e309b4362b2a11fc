#pragma once

#include "platform/core/Math.h"
#include "platform/render/Scenery.h"

namespace platform {

/// The sky behind the scene, shown instead of the camera's background colour, and the fog. The defaults are a
/// sunny day.
class Sky : public SceneryPart<Sky> {
public:
    static void Describe(TypeBuilder<Sky>& type);

    Color top{0.247f, 0.576f, 0.878f, 1}, horizon{0.804f, 0.906f, 0.953f, 1};
    float lamps = 0;  ///< brightness of lamps and lit windows: 0 by day, about 1 at night
    /// Density of the fog per metre: at a distance of 1 / fog metres, objects are about two thirds hidden.
    float fog = 0.0026f;
};

}  // namespace platform
