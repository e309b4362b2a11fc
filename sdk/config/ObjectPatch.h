#pragma once

#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

class PropertyTree;

/// Changes an object in place as a configuration patch says, wherever the patch names something that the
/// object has. What doesn't fit is logged; the rest of the patch still holds. Nodes, also those inside of
/// others, are asked before and told afterwards. Where the patch says null the object becomes as the fresh
/// one of its type, which was read after the patch; may be none for a patch without nulls.
void PatchObject(const Type& type, void* object, const PropertyTree& patch, const void* fresh);

}  // namespace Veltrane
