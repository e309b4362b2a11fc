#pragma once

#include <span>
#include <string>
#include <string_view>

#include "platform/files/Files.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Serialization {

/// The standard alphabet with padding, without line breaks.
std::string ToBase64(std::span<const std::byte> bytes);
Bytes FromBase64(std::string_view text);  ///< throws FormatError for anything else

}  // namespace Veltrane::Serialization
