#pragma once

#include "platform/canvas/PointerEvent.h"
#include "platform/core/TypeOf.h"

namespace platform {

// For fields in which authors choose a key, or a button of the mouse.

void DescribeType(TypeBuilder<Key>& type);
void DescribeType(TypeBuilder<PointerButton>& type);

const std::string& NameOf(Key key);  ///< "F", as authors write it

}  // namespace platform
