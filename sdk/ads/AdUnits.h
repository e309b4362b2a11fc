#pragma once

#include <vector>

#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements {

/// The ad units of this build, by their result interfaces: those for which there is a controller.
std::vector<const Type*> GetAdResultTypes();
/// The classes of controllers for one of them; there should be one.
std::vector<const Type*> GetControllerTypes(const Type& resultType);

}  // namespace Veltrane::Advertisements
