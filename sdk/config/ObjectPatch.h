#pragma once

#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

class PropertyTree;

/// Applies a configuration patch to an object that was read from the configuration. Unknown fields are logged
/// and skipped, unreadable values are logged and become zero, new keys of dictionaries are skipped. Changes a
/// PatchedNode, also inside of another object, only if it WantsExternalUpdates(), and then notifies it.
///
/// `fresh` is an object of the same type, read from the patched configuration. Its values are used where the
/// patch removes a value, or has null for something that can't be null. If the patch contains no null values,
/// `fresh` may be a null pointer.
void PatchObject(const Type& type, void* object, const PropertyTree& patch, const void* fresh);

}  // namespace Veltrane
