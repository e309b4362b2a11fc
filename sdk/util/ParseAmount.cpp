#include "sdk/util/ParseAmount.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "platform/core/Text.h"

namespace Veltrane::Utility {

/// Commas are allowed only between groups of three digits. So "1,5" is an error and not 15.
std::optional<double> ParseAmount(std::string_view text) {
    constexpr size_t Group = 4;  // a comma and three digits
    std::string digits(platform::Trim(text));
    size_t sign = digits.starts_with('-') ? 1 : 0;
    if (auto first = digits.find(','); first != digits.npos && first >= Group + sign) return std::nullopt;
    auto end = std::min(digits.find('.'), digits.size());
    for (; end > Group && digits[end - Group] == ','; end -= Group) digits.erase(end - Group, 1);
    auto amount = platform::ParseNumber(digits);
    return amount && std::isfinite(*amount) ? amount : std::nullopt;
}

}  // namespace Veltrane::Utility
