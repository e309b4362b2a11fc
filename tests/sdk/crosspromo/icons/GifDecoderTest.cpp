#include <cstring>
#include <gif_lib.h>
#include <gmock/gmock.h>

#include "platform/files/Files.h"
#include "sdk/crosspromo/icons/GifDecoder.h"

namespace Veltrane::CrossPromo {
namespace {

constexpr int None = -1;

/// Writes GIFs of four colours, gray levels 0, 1, 2 and 3. Each pixel is a code of its own.
class GifWriter {
public:
    GifWriter(int width, int height, const std::string& version = "GIF89a") : file(version) {
        Short(width).Short(height).Byte(0x80 | 1).Byte(0).Byte(0);
        for (int level = 0; level < 4; ++level) Byte(level).Byte(level).Byte(level);
    }
    GifWriter& Control(int disposal, int delay = 0, int transparent = None) {
        return Byte(0x21)
            .Byte(0xF9)
            .Byte(4)
            .Byte(disposal << 2 | (transparent != None))
            .Short(delay)
            .Byte(std::max(transparent, 0))
            .Byte(0);
    }
    GifWriter& Image(int left, int top, int width, int height, const std::vector<int>& pixels,
                     int flags = 0) {
        Byte(0x2C).Short(left).Short(top).Short(width).Short(height).Byte(flags).Byte(2);
        std::vector<int> codes;
        // A clear code before each pixel keeps all codes at 3 bits.
        for (auto pixel : pixels) codes.insert(codes.end(), {4, pixel});
        codes.push_back(5);
        std::string packed((codes.size() * 3 + 7) / 8, '\0');
        for (size_t i = 0; i < codes.size() * 3; ++i)
            packed[i / 8] = static_cast<char>(packed[i / 8] | (codes[i / 3] >> i % 3 & 1) << i % 8);
        for (size_t at = 0; at < packed.size(); at += 255) {
            auto block = packed.substr(at, 255);
            Byte(static_cast<int>(block.size()));
            file += block;
        }
        return Byte(0);
    }
    GifWriter& Extension(int label, const std::string& content) {
        Byte(0x21).Byte(label).Byte(static_cast<int>(content.size()));
        file += content;
        return Byte(0);
    }
    GifWriter& Byte(int value) {
        file += static_cast<char>(value);
        return *this;
    }
    GifWriter& Short(int value) { return Byte(value & 255).Byte(value >> 8); }
    std::span<const std::byte> End() {
        Byte(0x3B);
        return std::as_bytes(std::span(file));
    }

private:
    std::string file;
};

/// Gray levels of the pixels, top row first. Transparent pixels have a value of their own.
std::vector<int> Levels(const GifImage* image) {
    if (!image) return {};
    auto picture = image->CreateTexture();
    auto pixels = picture->Pixels();
    std::vector<int> levels;
    for (size_t i = 0; i < pixels.size(); i += 4) levels.push_back(pixels[i + 3] ? pixels[i] : None);
    return levels;
}

std::string ErrorOf(std::span<const std::byte> file) {
    GifDecoder decoder(file);
    try {
        while (decoder.NextImage()) {
        }
    } catch (const GifError& error) {
        return error.what();
    }
    return "";
}

TEST(GifDecoderTest, RefusesWhatItCannotRead) {
    GifWriter good(1, 1);
    EXPECT_EQ(ErrorOf(good.End().first(12)), "Invalid data");
    EXPECT_EQ(ErrorOf({}), "Invalid data");
    EXPECT_EQ(ErrorOf(GifWriter(1, 1, "GIF88a").End()), "Unsupported GIF version");
    EXPECT_EQ(ErrorOf(GifWriter(65535, 65535).End()), "Invalid data");
    EXPECT_EQ(ErrorOf(GifWriter(1, 1).Byte(7).End()), "Unexpected block type");
    EXPECT_EQ(ErrorOf(GifWriter(1, 1).Image(0, 1, 1, 1, {0}).End()), "Invalid data") << "below the canvas";
    GifWriter cut(2, 1);
    auto whole = cut.Image(0, 0, 2, 1, {1, 2}).End();
    EXPECT_EQ(ErrorOf(whole.first(whole.size() - 3)), "Invalid data");
}

/// Each image takes a few bytes in the file, but another canvas of 16 MB in memory.
TEST(GifDecoderTest, EndsWhatWouldTakeForever) {
    GifWriter writer(2048, 2048);
    for (int i = 0; i < 1000; ++i) writer.Control(i % 2 + 2);
    EXPECT_EQ(ErrorOf(writer.End()), "Too many pictures");
}

TEST(GifDecoderTest, DrawsOverWhatWasThereUnlessItIsToGo) {
    constexpr int Keep = 1, Background = 2, Previous = 3;
    GifWriter writer(3, 2);
    auto file = writer.Extension(0xFE, "a comment")
                    .Control(Keep, 7)
                    .Image(0, 0, 3, 2, {1, 1, 1, 2, 2, 2})
                    .Image(0, 0, 0, 5, {3})  // an empty image
                    .Control(Keep, 9, 3)
                    .Image(1, 0, 2, 1, {3, 0})
                    .Image(2, 1, 4, 1, {0, 3, 3, 3})  // beyond the right edge
                    .Control(Background)
                    .Image(0, 1, 1, 1, {3})
                    .Control(Previous)
                    .Image(0, 0, 1, 1, {3})
                    .End();
    GifDecoder decoder(file);
    auto first = decoder.NextImage();
    EXPECT_EQ(Levels(first), (std::vector{1, 1, 1, 2, 2, 2}));
    EXPECT_EQ(first->delayInMilliseconds, 70);
    EXPECT_EQ(Levels(decoder.NextImage()), (std::vector{1, 1, 0, 2, 2, 2}));
    auto third = decoder.NextImage();
    EXPECT_EQ(Levels(third), (std::vector{1, 1, 0, 2, 2, 0}));
    EXPECT_EQ(third->delayInMilliseconds, 90) << "in force until another is told";
    EXPECT_EQ(Levels(decoder.NextImage()), (std::vector{None, None, None, 3, None, None}));
    EXPECT_EQ(Levels(decoder.NextImage()), (std::vector{3, 1, 0, 2, 2, 0}));
    EXPECT_FALSE(decoder.NextImage());
}

TEST(GifDecoderTest, SortsInterlacedRows) {
    GifWriter writer(1, 10);
    auto file = writer.Image(0, 0, 1, 10, {0, 1, 2, 3, 0, 1, 2, 3, 0, 1}, 64).End();
    GifDecoder decoder(file);
    // Decoded rows 0 5 3 6 2 7 4 8 1 9
    EXPECT_EQ(Levels(decoder.NextImage()), (std::vector{0, 1, 3, 2, 2, 3, 0, 0, 1, 1}));

    constexpr int Keep = 1, Previous = 3;
    GifWriter larger(3, 6);
    auto partly = larger.Image(0, 0, 3, 6, {0, 0, 0, 1, 1, 1, 2, 2, 2, 3, 3, 3, 0, 0, 0, 1, 1, 1})
                      .Control(Keep, 0, 3)
                      .Image(1, 1, 1, 4, {0, 1, 3, 2}, 64)
                      .Control(Previous)
                      .Image(0, 0, 1, 1, {0})
                      .End();
    GifDecoder offset(partly);
    offset.NextImage();
    // The middle column shows the decoded rows 0 2 1 3. The third one is transparent. Everything around them
    // stays.
    std::vector expected{0, 0, 0, 1, 0, 1, 2, 2, 2, 3, 1, 3, 0, 2, 0, 1, 1, 1};
    EXPECT_EQ(Levels(offset.NextImage()), expected);
    EXPECT_EQ(Levels(offset.NextImage()), expected) << "restored";
}

/// Compares real pictures with the results of another decoder. They cover long codes and full tables.
TEST(GifDecoderTest, ReadsPixelsAsOthersDo) {
    for (std::string game : {"tumblecab", "gullivant", "windlewick"}) {
        auto path = "assets/Promo/" + game + "/icon.gif";
        auto gif = DGifOpenFileName(path.c_str(), nullptr);
        ASSERT_TRUE(gif);
        ASSERT_EQ(DGifSlurp(gif), GIF_OK);
        auto file = Files::ReadBytes(path);
        GifDecoder decoder(file);
        for (int i = 0; i < gif->ImageCount; ++i) {
            auto ours = decoder.NextImage();
            ASSERT_TRUE(ours);
            auto& theirs = gif->SavedImages[i];
            auto& place = theirs.ImageDesc;
            GraphicsControlBlock control{};
            control.TransparentColor = None;
            DGifSavedExtensionToGCB(gif, i, &control);
            auto colors = (place.ColorMap ? place.ColorMap : gif->SColorMap)->Colors;
            int wrong = 0;
            for (int y = 0; y < place.Height; ++y) {
                for (int x = 0; x < place.Width; ++x) {
                    auto index = theirs.RasterBits[y * place.Width + x];
                    if (index == control.TransparentColor) continue;
                    uint8_t pixel[4];
                    auto row = ours->height - 1 - place.Top - y;
                    std::memcpy(pixel,
                                &(*ours->rawImage)[static_cast<size_t>(row * ours->width + place.Left + x)],
                                4);
                    auto& color = colors[index];
                    wrong += pixel[0] != color.Red || pixel[1] != color.Green || pixel[2] != color.Blue;
                }
            }
            EXPECT_EQ(wrong, 0) << game << ", picture " << i;
        }
        EXPECT_FALSE(decoder.NextImage());
        DGifCloseFile(gif, nullptr);
    }
}

}  // namespace
}  // namespace Veltrane::CrossPromo
