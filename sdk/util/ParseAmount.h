#pragma once

#include <optional>
#include <string_view>

namespace Veltrane::Utility {

/// An amount as people write it: " 1,299.00". None for what is no number, nor an endless one.
std::optional<double> ParseAmount(std::string_view text);

}  // namespace Veltrane::Utility
