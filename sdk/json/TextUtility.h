#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

enum class TextCaseFormat : int32_t {
    Raw = 0,
    UpperCase = 1,
    LowerCase = 2,
    SentenceCase = 3,
    TitleCase = 4
};
void DescribeType(TypeBuilder<TextCaseFormat>& type);

/// Changes the letter case of texts, and finds letters that are written from right to left. A culture is a
/// name such as "tr-TR". If it is empty, the rules of no particular language are used.
class TextUtility {
public:
    static std::string CurrentCulture();  ///< language and region of the device

    static std::string ToCase(std::string_view item, TextCaseFormat format,
                              std::string_view culture = CurrentCulture());
    static std::string ToUpperCase(std::string_view item, std::string_view culture = CurrentCulture());
    static std::string ToLowerCase(std::string_view item, std::string_view culture = CurrentCulture());
    static std::string ToTitleCase(std::string_view item, std::string_view culture = CurrentCulture());
    /// "hELLO wORLD. second ONE." becomes "Hello world. Second one."
    static std::string ToSentenceCase(std::string_view item, char delimiter = '.',
                                      std::string_view culture = CurrentCulture());
    /// Only changes the letter case: `rightToLeft` has no effect, and the order of characters stays the same.
    static std::string GetNonWrappedVisualStringFromBdiString(
        std::string_view text, bool rightToLeft, TextCaseFormat caseFormat,
        std::string_view cultureInfo = CurrentCulture());

    static bool IsAnyCharacterRightToLeft(std::string_view text);
    /// Whether the character that begins at this byte is a letter written from right to left.
    static bool IsCharacterRAndAlCat(std::string_view text, size_t positionInText);

    static std::string RemoveWhitespaces(std::string_view input);
    /// Cuts the text after `maxChars` UTF-16 units, but never within a character.
    static std::string Truncate(std::string_view input, size_t maxChars);
};

}  // namespace Veltrane::Utility
