#include "sdk/util/ParseAmount.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "platform/core/Text.h"

namespace Veltrane::Utility {

/// Commas stand between groups of three digits, and nowhere else: "1,5" is no fifteen.
std::optional<double> ParseAmount(std::string_view text) {
    constexpr size_t Group = 4;
    std::string digits(platform::Trim(text));
    size_t sign = digits.starts_with('-') ? 1 : 0;
    if (auto first = digits.find(','); first != digits.npos && first >= Group + sign) return std::nullopt;
    auto end = std::min(digits.find('.'), digits.size());
    for (; end > Group && digits[end - Group] == ','; end -= Group) digits.erase(end - Group, 1);
    auto amount = platform::ParseNumber(digits);
    return amount && std::isfinite(*amount) ? amount : std::nullopt;
}

}  // namespace Veltrane::Utility
