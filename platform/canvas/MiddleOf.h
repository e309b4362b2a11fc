#pragma once

#include "platform/core/Math.h"

namespace platform {

class SceneObject;

/// The middle of the object's rectangle on the screen, in pixels: where a finger would press it.
Vector2 MiddleOf(SceneObject& object);

}  // namespace platform
