#pragma once

#include "platform/scene/Component.h"

namespace platform {

/// True when a finger could press the control: it is active, and nothing lies over its middle. False for
/// null. Ask it before a key does what the control does.
bool IsInReach(const Component* control);

}  // namespace platform
