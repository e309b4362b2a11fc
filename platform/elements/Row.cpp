/*
 * Gives the body's stack one column for each shown child. Hidden children don't count, and an
 * empty row still gets one column.
 */
#include "platform/elements/Row.h"

#include <algorithm>

#include "platform/canvas/Stack.h"
#include "platform/scene/SceneObject.h"

namespace platform::Elements {

void Row::Renew(SceneObject& body) {
    Element::Renew(body);
    auto shown = std::ranges::count_if(Children(), [](auto& child) { return child->IsShown(); });
    if (auto stack = body.Find<Stack>()) stack->SetColumns(std::max(static_cast<int>(shown), 1));
}

}  // namespace platform::Elements
