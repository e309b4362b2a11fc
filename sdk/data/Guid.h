#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// A globally unique identifier.
struct Guid {
    /// The bytes in the order in which they are stored. The text form has five groups of digits, and shows
    /// the bytes of each of the first three groups in reverse order.
    std::array<uint8_t, 16> bytes{};

    /// Reads a text such as "00112233-4455-6677-8899-aabbccddeeff", in upper or lower case. Null for any
    /// other text.
    static std::optional<Guid> Parse(std::string_view text);
    std::string ToString() const;

    friend bool operator==(const Guid&, const Guid&) = default;
};

}  // namespace Veltrane
