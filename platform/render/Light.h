#pragma once

#include "platform/core/Math.h"
#include "platform/render/Scenery.h"

namespace platform {

/// The sun or the moon: shines everywhere in the same direction, its object's forward axis. Also holds the
/// ambient light of the scene.
class Light : public SceneryPart<Light> {
public:
    static void Describe(TypeBuilder<Light>& type);

    Color color;
    float strength = 1;  ///< multiplies the colour; the sun in summer has 2.3
    /// The ambient light on faces that look up and on faces that look down, also in the shade.
    Color above{0.6f, 0.63f, 0.68f, 1}, below{0.5f, 0.45f, 0.4f, 1};
};

}  // namespace platform
