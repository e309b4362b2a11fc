#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// A globally unique identifier as stored data has it.
struct Guid {
    /// Of the five groups of its text, the first three are numbers with their low byte first.
    std::array<uint8_t, 16> bytes{};

    /// "00112233-4455-6677-8899-aabbccddeeff", in either case; none for anything else.
    static std::optional<Guid> Parse(std::string_view text);
    std::string ToString() const;

    friend bool operator==(const Guid&, const Guid&) = default;
};

}  // namespace Veltrane
