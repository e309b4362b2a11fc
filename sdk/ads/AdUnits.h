#pragma once

#include <vector>

#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements {

/// The ad units of the program: the result interfaces for which there is a controller class.
std::vector<const Type*> GetAdResultTypes();
/// The controller classes for the ad unit with this result interface. There should be exactly one.
std::vector<const Type*> GetControllerTypes(const Type& resultType);

}  // namespace Veltrane::Advertisements
