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

/// Letter case and direction of texts that people read. A culture is a name such as "tr-TR"; an empty one has
/// no rules of its own.
class TextUtility {
public:
    static std::string CurrentCulture();  ///< the device's

    static std::string ToCase(std::string_view item, TextCaseFormat format,
                              std::string_view culture = CurrentCulture());
    static std::string ToUpperCase(std::string_view item, std::string_view culture = CurrentCulture());
    static std::string ToLowerCase(std::string_view item, std::string_view culture = CurrentCulture());
    static std::string ToTitleCase(std::string_view item, std::string_view culture = CurrentCulture());
    /// "hELLO wORLD. second ONE." becomes "Hello world. Second one."
    static std::string ToSentenceCase(std::string_view item, char delimiter = '.',
                                      std::string_view culture = CurrentCulture());
    static std::string GetNonWrappedVisualStringFromBdiString(
        std::string_view text, bool rightToLeft, TextCaseFormat caseFormat,
        std::string_view cultureInfo = CurrentCulture());

    static bool IsAnyCharacterRightToLeft(std::string_view text);
    /// The character that begins at this byte is a letter written from right to left.
    static bool IsCharacterRAndAlCat(std::string_view text, size_t positionInText);

    static std::string RemoveWhitespaces(std::string_view input);
    /// At most so many UTF-16 units, without half a character at the end.
    static std::string Truncate(std::string_view input, size_t maxChars);
};

}  // namespace Veltrane::Utility
