#pragma once

#include <string>

#include "sdk/log/Namespaces.h"

namespace platform {
class Value;
}

namespace Veltrane {

/// A value for people to read: texts as they are, numbers, dates, an enumeration's name, "null". A value with
/// parts is told by its type.
std::string ValueText(const platform::Value& value);

}  // namespace Veltrane
