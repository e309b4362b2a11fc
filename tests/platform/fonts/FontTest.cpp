#include <fstream>
#include <gmock/gmock.h>
#include <iterator>
#include <set>

#include "platform/fonts/Font.h"

namespace platform {
namespace {

std::vector<std::byte> ReadFile(const char* path) {
    std::ifstream file(path, std::ios::binary);
    std::vector<std::byte> bytes;
    for (std::istreambuf_iterator<char> at(file), end; at != end; ++at) bytes.push_back(std::byte(*at));
    return bytes;
}

class FontTest : public testing::Test {
protected:
    /// How much of the letter's box is covered, from 0 to 1.
    static double Ink(const Glyph& glyph) {
        auto& picture = *glyph.atlas;
        auto x = int(std::lround(glyph.inAtlas.x * float(picture.Width())));
        auto y = int(std::lround(glyph.inAtlas.y * float(picture.Height())));
        double sum = 0;
        for (int row = 0; row < int(glyph.box.height); ++row) {
            for (int column = 0; column < int(glyph.box.width); ++column) {
                sum += picture.Pixels()[(size_t(y + row) * picture.Width() + x + column) * 4 + 3];
            }
        }
        return sum / 255 / (glyph.box.width * glyph.box.height);
    }

    std::vector<std::byte> file = ReadFile("assets/fonts/DejaVuSans.ttf");
    std::shared_ptr<Font> font = Font::Read(file, "DejaVuSans");
};

TEST_F(FontTest, LettersStandOnTheBaseline) {
    auto& letter = font->GlyphOf('H', 20);
    EXPECT_EQ(letter.box.y, 0);
    EXPECT_NEAR(letter.box.height, 15, 1);
    EXPECT_NEAR(Ink(letter), 0.4, 0.15);
    EXPECT_LT(font->GlyphOf('g', 20).box.y, 0);
    EXPECT_LE(letter.box.Top(), font->Ascent(20));
    EXPECT_GE(font->LineHeight(20), 20);
}

TEST_F(FontTest, KnowsItsCharacters) {
    for (auto character : std::u32string_view(U"Aż؟\uFEE7ש")) {
        EXPECT_TRUE(font->HasCharacter(character)) << std::hex << uint32_t(character);
    }
    EXPECT_FALSE(font->HasCharacter(U'中'));
}

TEST_F(FontTest, BlanksTakeRoomAndDirectionMarksTakeNone) {
    EXPECT_GT(font->Advance(' ', 20), 0);
    EXPECT_FALSE(font->GlyphOf(' ', 20).atlas);
    EXPECT_EQ(font->WidthOf("A\u200F\nA", 20), 2 * font->Advance('A', 20));
}

TEST_F(FontTest, StylesThatTheFaceLacksAreMadeUp) {
    EXPECT_GT(
        Ink(font->GlyphOf('l', 40, FontStyle::Bold)) * font->GlyphOf('l', 40, FontStyle::Bold).box.width,
        Ink(font->GlyphOf('l', 40)) * font->GlyphOf('l', 40).box.width);
    EXPECT_GT(font->GlyphOf('l', 40, FontStyle::Italic).box.width, font->GlyphOf('l', 40).box.width);
    EXPECT_EQ(font->Advance('l', 40, FontStyle::Italic), font->Advance('l', 40));
}

TEST_F(FontTest, GrowsWithoutMovingWhatWasGivenOut) {
    auto& first = font->GlyphOf('A', 60);
    auto before = first;
    auto ink = Ink(first);
    std::set<std::shared_ptr<Picture>> pictures;
    for (char32_t character = 0x21; character < 0x400; ++character) {
        if (auto& glyph = font->GlyphOf(character, 60); glyph.atlas) pictures.insert(glyph.atlas);
    }
    EXPECT_GT(pictures.size(), 1u);
    EXPECT_EQ(first.atlas, before.atlas);
    EXPECT_EQ(first.inAtlas, before.inAtlas);
    EXPECT_EQ(Ink(first), ink);
}

TEST_F(FontTest, HugeLettersAreDrawnFromSmallerOnes) {
    auto& letter = font->GlyphOf('H', 1000);
    EXPECT_NEAR(letter.box.height, 730, 10);
    EXPECT_LE(letter.atlas->Width(), 1024);
}

TEST_F(FontTest, DamagedFilesNeverCrash) {
    EXPECT_FALSE(Font::Read({}));
    EXPECT_FALSE(Font::Read({file.begin(), file.begin() + 1000}));
    for (size_t damage = 0; damage < 12; ++damage) {
        auto damaged = file;
        for (size_t at = damage * 97; at < damaged.size(); at += 4999) damaged[at] ^= std::byte{0x5A};
        auto broken = Font::Read(damaged);
        if (!broken) continue;
        for (char32_t character = 0x20; character < 0x250; ++character)
            broken->GlyphOf(character, 30, FontStyle::Bold);
    }
}

TEST(TestFontTest, HasExactSizes) {
    auto font = Font::MakeTestFont();
    EXPECT_EQ(font->WidthOf("A bę", 21), 42);
    EXPECT_EQ(font->LineHeight(20), 24);
    EXPECT_EQ(font->GlyphOf('g', 20).box, (Rect{0, 0, 10, 20}));
    EXPECT_FALSE(font->HasCharacter(0xE123));
}

TEST_F(FontTest, RimsReachBeyondTheLetterOnEachSide) {
    auto letter = font->GlyphOf('o', 40), rim = font->RimOf('o', 40, FontStyle::Normal, 4);
    EXPECT_NEAR(rim.box.x, letter.box.x - 4, 1);
    EXPECT_NEAR(rim.box.width, letter.box.width + 8, 1);
    EXPECT_GT(Ink(rim), Ink(letter));
    EXPECT_EQ(rim.advance, letter.advance);
}

TEST_F(FontTest, JoinedFontsHelpEachOther) {
    auto first = Font::Read(ReadFile("assets/fonts/VeltraneText.ttf"), "VeltraneText");
    auto joined = Font::Join({first, font});
    constexpr char32_t Star = 0x2605;
    ASSERT_FALSE(first->HasCharacter(Star));
    EXPECT_TRUE(joined->HasCharacter(Star));
    EXPECT_EQ(&joined->GlyphOf(Star, 40), &font->GlyphOf(Star, 40));
    EXPECT_EQ(&joined->GlyphOf('A', 40), &first->GlyphOf('A', 40));
    EXPECT_EQ(joined->LineHeight(40), first->LineHeight(40));
    EXPECT_EQ(Font::Join({first, font}), joined);
}

}  // namespace
}  // namespace platform
