#include <algorithm>
#include <map>

#include "platform/fonts/Font.h"

namespace platform {
namespace {

/// Several fonts used as one, see Font::Join().
class FontChain final : public Font {
public:
    explicit FontChain(std::vector<std::shared_ptr<Font>> fonts)
        : Font(fonts.front()->Name()), fonts(std::move(fonts)) {}

    bool HasCharacter(char32_t character) const override {
        return std::ranges::any_of(fonts, [&](auto& font) { return font->HasCharacter(character); });
    }
    float Ascent(int size) const override { return fonts.front()->Ascent(size); }
    float LineHeight(int size) const override { return fonts.front()->LineHeight(size); }
    const Glyph& GlyphOf(char32_t character, int size, FontStyle style) override {
        return With(character).GlyphOf(character, size, style);
    }
    const Glyph& RimOf(char32_t character, int size, FontStyle style, int width) override {
        return With(character).RimOf(character, size, style, width);
    }

private:
    Font& With(char32_t character) const {
        auto found = std::ranges::find_if(fonts, [&](auto& font) { return font->HasCharacter(character); });
        return found == fonts.end() ? *fonts.front() : **found;
    }

    std::vector<std::shared_ptr<Font>> fonts;
};

}  // namespace

std::shared_ptr<Font> Font::Join(std::vector<std::shared_ptr<Font>> fonts) {
    // All labels with the same fonts share one object, because for each new one the SDK checks whether it has
    // all letters of the language.
    static std::map<std::vector<Font*>, std::weak_ptr<Font>> known;
    std::vector<Font*> parts;
    for (auto& font : fonts) parts.push_back(font.get());
    auto& shared = known[parts];
    auto joined = shared.lock();
    if (!joined) shared = joined = std::make_shared<FontChain>(std::move(fonts));
    return joined;
}

}  // namespace platform
