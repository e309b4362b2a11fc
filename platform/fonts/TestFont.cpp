#include <algorithm>
#include <unordered_map>

#include "platform/fonts/Font.h"

namespace platform {
namespace {

class TestFont final : public Font {
public:
    TestFont() : Font("Test"), atlas(std::make_shared<Picture>(1, 1)) {
        std::ranges::fill(atlas->Change(), 255);
    }

    bool HasCharacter(char32_t character) const override { return character < 0xE000 || character > 0xF8FF; }
    float Ascent(int size) const override { return float(size); }
    float LineHeight(int size) const override { return float(size) * 1.2f; }

    const Glyph& GlyphOf(char32_t character, int size, FontStyle) override {
        if (IsInvisible(character)) return nothing;
        auto width = float(size) / 2;
        if (IsBlank(character)) return blanks.try_emplace(size, Glyph{width, {}, nullptr, {}}).first->second;
        return letters.try_emplace(size, Glyph{width, {0, 0, width, float(size)}, atlas, {0, 0, 1, 1}})
            .first->second;
    }

    const Glyph& RimOf(char32_t character, int size, FontStyle style, int width) override {
        rim = GlyphOf(character, size, style);
        auto& box = rim.box;
        auto more = float(width);
        box = {box.x - more, box.y - more, box.width + 2 * more, box.height + 2 * more};
        return rim;
    }

private:
    std::shared_ptr<Picture> atlas;
    Glyph nothing, rim;
    std::unordered_map<int, Glyph> letters, blanks;  ///< by font size
};

}  // namespace

std::shared_ptr<Font> Font::MakeTestFont() { return std::make_shared<TestFont>(); }

}  // namespace platform
