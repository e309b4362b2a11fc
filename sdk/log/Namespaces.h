#pragma once

#include <optional>
#include <string>

namespace platform {}

/// The SDK is written in the platform's words; where both have a name, the SDK's own wins.
namespace Veltrane {
using namespace platform;

/// A text that can be none, which stored data keeps apart from an empty one.
using NullableString = std::optional<std::string>;
}  // namespace Veltrane
