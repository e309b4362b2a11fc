#pragma once

#include <memory>
#include <string_view>

#include "platform/fonts/Font.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

/// Finds a font that can draw a text.
class FontUtility {
public:
    static std::shared_ptr<Font> DefaultFont() { return Font::Default(); }
    static void SetDefaultFont(std::shared_ptr<Font> font) { Font::SetDefault(std::move(font)); }

    /// Whether the font has the character. Always true for tabs, line breaks, no-break spaces and the
    /// apostrophe U+2019.
    static bool FontHasCharacter(const Font& font, char32_t character);
    /// Returns the font if it has all characters of the text. Otherwise, logs a warning and returns the
    /// default font. Characters above U+FFFF aren't checked.
    static std::shared_ptr<Font> ValidateText(const std::shared_ptr<Font>& sourceFont, std::string_view text);
};

}  // namespace Veltrane::Utility
