#pragma once

#include <string>

#include "sdk/log/Namespaces.h"

namespace platform {
class Value;
}

namespace Veltrane {

/// Converts a value to readable text. Numbers, strings, dates and enumerations are written as such, null as
/// "null". For objects and collections, returns only the name of their type.
std::string ValueText(const platform::Value& value);

}  // namespace Veltrane
