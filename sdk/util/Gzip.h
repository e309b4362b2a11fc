#pragma once

#include <cstddef>
#include <span>
#include <string>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

/// The content of a gzip file; throws FormatError when it is damaged or cut off.
std::string DecompressGzip(std::span<const std::byte> file);

}  // namespace Veltrane::Utility
