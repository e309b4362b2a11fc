#include "platform/canvas/IsInReach.h"

#include "platform/canvas/Canvases.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/MiddleOf.h"

namespace platform {

bool IsInReach(const Component* control) {
    if (!control || !control->IsActive()) return false;
    auto touched = Canvases::Current().TouchedAt(MiddleOf(control->Owner()));
    return touched && touched->Owner().IsBelow(control->Owner());
}

}  // namespace platform
