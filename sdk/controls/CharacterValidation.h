#pragma once

#include <cstdint>
#include <string_view>

#include "sdk/log/Namespaces.h"

namespace platform {
template <class T>
class TypeBuilder;
}

namespace Veltrane::UI {

/// What a text field lets a player type.
enum class CharacterValidation : int32_t {
    None = 0,
    Integer = 1,
    Decimal = 2,
    Alphanumeric = 3,
    Name = 4,
    EmailAddress = 5
};
void DescribeType(platform::TypeBuilder<CharacterValidation>& type);

/// The character to insert at the position in place of the one that was typed; 0 for none.
char16_t ValidateCharacter(CharacterValidation validation, std::u16string_view text, int position,
                           char16_t typed);

}  // namespace Veltrane::UI
