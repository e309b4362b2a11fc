#pragma once

#include <optional>
#include <string>

namespace platform {}

/// The SDK uses the names of the platform layer without a prefix. If the SDK defines the same name, the SDK's
/// definition is used.
namespace Veltrane {
using namespace platform;

/// A string that can be null. Stored data distinguishes null from an empty string.
using NullableString = std::optional<std::string>;
}  // namespace Veltrane
