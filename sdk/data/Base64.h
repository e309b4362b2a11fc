#pragma once

#include <span>
#include <string>
#include <string_view>

#include "platform/files/Files.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Serialization {

/// Uses the standard alphabet and padding, and no line breaks.
std::string ToBase64(std::span<const std::byte> bytes);
Bytes FromBase64(std::string_view text);  ///< throws FormatError if the text isn't valid Base64

}  // namespace Veltrane::Serialization
