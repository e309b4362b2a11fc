#include "platform/canvas/IsInReach.h"

#include "platform/canvas/Canvases.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/Rectangle.h"

namespace platform {

bool IsInReach(const Component* control) {
    if (!control || !control->IsActive()) return false;
    auto corners = Rectangle::Of(control->Owner()).Corners();
    auto middle = (corners[0] + corners[2]) * 0.5f;
    auto touched = Canvases::Current().TouchedAt({middle.x, middle.y});
    return touched && touched->Owner().IsBelow(control->Owner());
}

}  // namespace platform
