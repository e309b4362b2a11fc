/*
 * Checks a text code point by code point against a font and falls back to the default font at the
 * first one that is missing.
 */
#include "sdk/util/FontUtility.h"

#include "platform/core/Text.h"
#include "sdk/log/Log.h"

namespace Veltrane::Utility {

bool FontUtility::FontHasCharacter(const Font& font, char32_t character) {
    switch (character) {
        case U'\t':
        case U'\n':
        case U'\r':
        case U'\x7F':
        case U'\u00A0':  // no-break space
        case U'\u2019':  // right single quotation mark
            return true;
        default:
            return font.HasCharacter(character);
    }
}

std::shared_ptr<Font> FontUtility::ValidateText(const std::shared_ptr<Font>& sourceFont,
                                                std::string_view text) {
    constexpr char32_t firstBeyondUtf16Unit = 0x10000;
    // The loop has no step of its own and relies on NextCodePoint() to move `at` forward.
    for (size_t at = 0; at < text.size();) {
        auto character = NextCodePoint(text, at);
        if (character >= firstBeyondUtf16Unit || FontHasCharacter(*sourceFont, character)) continue;
        Log::WarningFormat("Unsupported character {0} ({1}) in text \"{2}\"", ToUtf8(character),
                           static_cast<uint32_t>(character), text);
        // Stopping here limits the log to one warning per call. The default font itself isn't
        // checked.
        return DefaultFont();
    }
    return sourceFont;
}

}  // namespace Veltrane::Utility
