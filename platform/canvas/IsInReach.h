#pragma once

#include "platform/scene/Component.h"

namespace platform {

/// True if a finger could press the control: it is active, and nothing else covers its middle. False for
/// null. Check this before a key on the keyboard triggers the control's action.
bool IsInReach(const Component* control);

}  // namespace platform
