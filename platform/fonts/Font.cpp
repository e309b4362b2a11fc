/*
 * Holds what fonts have in common: adding up advances to measure a text, telling which characters
 * take no room or show nothing, and one default font for the whole process, made on first request
 * unless set before.
 */
#include "platform/fonts/Font.h"

#include <algorithm>

#include "platform/core/Text.h"

namespace platform {
namespace {

std::shared_ptr<Font>& DefaultFont() {
    static std::shared_ptr<Font> font;
    return font;
}

}  // namespace

float Font::WidthOf(std::string_view text, int size, FontStyle style) {
    float width = 0;
    for (size_t position = 0; position < text.size();)
        width += Advance(NextCodePoint(text, position), size, style);
    return width;
}

bool Font::IsInvisible(char32_t character) {
    // The tab is left out because it does take room: IsBlank() accepts it.
    return (character < 0x20 && character != '\t') || (character >= 0x7F && character < 0xA0) ||
           (character >= 0x200B && character <= 0x200F) || (character >= 0x2028 && character <= 0x202E) ||
           (character >= 0x2060 && character <= 0x206F) || character == 0xFEFF;
}

bool Font::IsBlank(char32_t character) { return character == ' ' || character == '\t' || character == 0xA0; }

std::shared_ptr<Font> Font::Default() {
    auto& font = DefaultFont();
    if (!font) font = MakeTestFont();
    return font;
}

void Font::SetDefault(std::shared_ptr<Font> font) { DefaultFont() = std::move(font); }

}  // namespace platform
