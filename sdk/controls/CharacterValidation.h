#pragma once

#include <cstdint>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace platform {
template <class T>
class TypeBuilder;
}

namespace Veltrane::UI {

/// Which characters an InputField accepts.
enum class CharacterValidation : int32_t {
    None = 0,
    Integer = 1,
    Decimal = 2,
    Alphanumeric = 3,
    Name = 4,
    EmailAddress = 5
};
void DescribeType(platform::TypeBuilder<CharacterValidation>& type);

/// Checks a character that was typed at `position`. Returns the character to insert, which may be another
/// one, for example in upper case, or 0 to reject it.
char16_t ValidateCharacter(CharacterValidation validation, std::u16string_view text, int position,
                           char16_t typed);

}  // namespace Veltrane::UI
