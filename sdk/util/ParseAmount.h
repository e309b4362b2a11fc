#pragma once

#include <optional>
#include <string_view>

namespace Veltrane::Utility {

/// Parses an amount as people write it, for example " 1,299.00". Returns nullopt if the text isn't a finite
/// number.
std::optional<double> ParseAmount(std::string_view text);

}  // namespace Veltrane::Utility
