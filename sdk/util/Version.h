#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// A version with two to four numbers, for example 1.4.2. A missing number is less than 0: 1.4 is less than
/// 1.4.0.
struct Version {
    static constexpr int32_t Absent = -1;
    std::array<int32_t, 4> parts{0, 0, Absent, Absent};

    static std::optional<Version> Parse(std::string_view text);
    std::string ToString() const;
    friend auto operator<=>(const Version&, const Version&) = default;
};

}  // namespace Veltrane
