#pragma once

#include "platform/core/Math.h"
#include "platform/render/Scenery.h"

namespace platform {

/// A far light such as the sun: shines everywhere along its object's forward axis, and what it lights up
/// shines back from all sides.
class Light : public SceneryPart<Light> {
public:
    static void Describe(TypeBuilder<Light>& type);

    Color color;
    float strength = 1;  ///< times the colour; a summer's sun has 2.3
    /// What reaches faces that look up and those that look down, with or without the sun.
    Color above{0.6f, 0.63f, 0.68f, 1}, below{0.5f, 0.45f, 0.4f, 1};
};

}  // namespace platform
