#pragma once

#include <string>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

/// Short identifiers that can be counted up: "0", "1", … "z", "00", "01", …
class SimpleGuid {
public:
    /// In the order in which they count.
    static constexpr std::string_view Chars =
        "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

    static std::string NewGuid(int length);  ///< by chance
    static std::string FirstGuid(int length) {
        return std::string(static_cast<size_t>(length), Chars.front());
    }
    /// Throws std::length_error when it would be longer than the limit; 0 is none.
    static std::string NextGuid(std::string_view previousGuid, int maxLength = 0);
    static std::string NextGuidOfLength(std::string_view previousGuid, int length);
};

}  // namespace Veltrane::Utility
