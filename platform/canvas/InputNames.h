#pragma once

#include "platform/canvas/PointerEvent.h"
#include "platform/core/TypeOf.h"

namespace platform {

// The names of keys and mouse buttons in scene files.

void DescribeType(TypeBuilder<Key>& type);
void DescribeType(TypeBuilder<PointerButton>& type);

const std::string& NameOf(Key key);  ///< the key's name in scene files, for example "F"

}  // namespace platform
