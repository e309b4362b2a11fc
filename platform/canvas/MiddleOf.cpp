#include "platform/canvas/MiddleOf.h"

#include "platform/canvas/Rectangle.h"

namespace platform {

Vector2 MiddleOf(SceneObject& object) {
    auto corners = Rectangle::Of(object).Corners();
    auto middle = (corners[0] + corners[2]) * 0.5f;
    return {middle.x, middle.y};
}

}  // namespace platform
