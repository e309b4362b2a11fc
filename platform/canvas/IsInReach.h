#pragma once

#include "platform/scene/Component.h"

namespace platform {

/// True if a finger could press the control: it is active, and nothing else covers its middle. False for
/// null. Check this before a key of the keyboard does the same as the control.
bool IsInReach(const Component* control);

}  // namespace platform
