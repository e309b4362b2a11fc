#pragma once

#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

/// Short identifiers that can be counted up: "0", "1", … "z", "00", "01", …
class SimpleGuid {
public:
    /// All characters of identifiers, in the order of counting.
    static constexpr std::string_view Chars =
        "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

    static std::string NewGuid(int length);  ///< random characters
    static std::string FirstGuid(int length) {
        return std::string(static_cast<size_t>(length), Chars.front());
    }
    /// Counts up by one. Throws std::length_error if the result would be longer than `maxLength`; 0 means no
    /// limit.
    static std::string NextGuid(std::string_view previousGuid, int maxLength = 0);
    /// Like NextGuid(), but returns FirstGuid(length) if the previous identifier is shorter than `length`.
    static std::string NextGuidOfLength(std::string_view previousGuid, int length);
};

}  // namespace Veltrane::Utility
