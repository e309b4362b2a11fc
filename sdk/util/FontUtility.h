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

    static bool FontHasCharacter(const Font& font, char32_t character);  ///< or needs nothing to draw it
    /// The font itself, or the default one, with a warning, when it lacks a character.
    static std::shared_ptr<Font> ValidateText(const std::shared_ptr<Font>& sourceFont, std::string_view text);
};

}  // namespace Veltrane::Utility
