#pragma once

#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

class PropertyTree;

/// Applies a configuration patch to an object that was read from the configuration. Parts of the patch that
/// don't fit the object are logged and skipped. A PatchedNode, also inside of another object, is changed only
/// if its WantsExternalUpdates() returns true, and is then notified.
///
/// `fresh` is an object of the same type, read from the patched configuration. Its values are used where the
/// patch removes a value, or has null for something that can't be null. If the patch contains no null values,
/// `fresh` may be a null pointer.
void PatchObject(const Type& type, void* object, const PropertyTree& patch, const void* fresh);

}  // namespace Veltrane
