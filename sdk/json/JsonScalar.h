#pragma once

#include <string>
#include <string_view>

#include "sdk/json/JsonShape.h"

namespace Veltrane::Serialization {

/// The texts of single values: numbers in the invariant form, characters as their codes, enumerations by
/// name.
class JsonScalar {
public:
    static void Append(std::string& json, const JsonShape& shape, const void* value);  ///< without quotes
    /// Lenient about blanks, signs and thousands separators. False, and the type's zero value, for what is no
    /// value of the type.
    static bool Parse(const JsonShape& shape, std::string_view text, void* target);

    /// A signed 32-bit number; throws InvalidCast for an enumeration over another type.
    static int32_t EnumNumber(const Type& type, const void* value);
};

}  // namespace Veltrane::Serialization
