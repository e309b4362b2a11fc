#pragma once

#include "platform/core/Math.h"
#include "platform/render/Scenery.h"

namespace platform {

/// What is seen behind everything, in place of the camera's background, and veils what is far away. The
/// defaults are a sunny day.
class Sky : public SceneryPart<Sky> {
public:
    static void Describe(TypeBuilder<Sky>& type);

    Color top{0.247f, 0.576f, 0.878f, 1}, horizon{0.804f, 0.906f, 0.953f, 1};
    float lamps = 0;      ///< how bright they are behind windows
    float fog = 0.0026f;  ///< per metre: at 1 / fog about two thirds of a thing are veiled
};

}  // namespace platform
