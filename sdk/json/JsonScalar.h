#pragma once

#include <string>
#include <string_view>

#include "sdk/json/JsonShape.h"

namespace Veltrane::Serialization {

/// Converts numbers, strings, dates and enumerations to text and back. The text doesn't depend on the
/// device's language. Characters are written as their codes, enumerations by name.
class JsonScalar {
public:
    /// Appends the text without quotes.
    static void Append(std::string& json, const JsonShape& shape, const void* value);
    /// Accepts numbers with white space, signs and thousands separators. If the text isn't a value of the
    /// type, returns false and sets the value to zero.
    static bool Parse(const JsonShape& shape, std::string_view text, void* target);

    /// Returns an enumeration's value as a number. Throws InvalidCast if the enumeration isn't stored in 32
    /// bits or if the number is too large for int32_t.
    static int32_t EnumNumber(const Type& type, const void* value);
};

}  // namespace Veltrane::Serialization
