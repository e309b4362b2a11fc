#include <gmock/gmock.h>
#include <turbojpeg.h>

#include "platform/pictures/Picture.h"

namespace platform {
namespace {

Picture MakeChequered(int width, int height) {
    Picture picture(width, height);
    auto pixels = picture.Change();
    for (size_t i = 0; i < pixels.size(); ++i) pixels[i] = uint8_t(i * 37);
    return picture;
}

TEST(PictureTest, SurvivesBeingWrittenAndRead) {
    auto original = MakeChequered(5, 3);
    auto read = Picture::Decode(original.EncodePng());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Width(), 5);
    EXPECT_EQ(read->Height(), 3);
    EXPECT_THAT(read->Pixels(), testing::ElementsAreArray(original.Pixels()));
}

TEST(PictureTest, DamagedFilesGiveNone) {
    auto file = MakeChequered(16, 16).EncodePng();
    for (size_t length = 0; length < file.size() - 16; length += 7) {
        EXPECT_FALSE(Picture::Decode(std::span(file).first(length))) << "cut after " << length;
    }
    auto huge = file;
    huge[16] = std::byte{0x7f};  // the width, in the header
    EXPECT_FALSE(Picture::Decode(huge));
}

/// A picture of a single colour, which JPEG hardly changes.
std::vector<std::byte> MakeJpeg(int width, int height, bool isGray) {
    std::vector<uint8_t> pixels(size_t(width) * height * 3, 200);
    unsigned char* file = nullptr;
    unsigned long size = 0;
    auto encoder = tjInitCompress();
    tjCompress2(encoder, pixels.data(), width, 0, height, TJPF_RGB, &file, &size,
                isGray ? TJSAMP_GRAY : TJSAMP_420, 90, 0);
    auto bytes = std::as_bytes(std::span(file, size));
    std::vector<std::byte> copy(bytes.begin(), bytes.end());
    tjFree(file);
    tjDestroy(encoder);
    return copy;
}

TEST(PictureTest, ReadsJpegs) {
    for (bool isGray : {false, true}) {
        auto picture = Picture::Decode(MakeJpeg(33, 17, isGray));
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->Width(), 33);
        EXPECT_EQ(picture->Height(), 17);
        for (size_t i = 0; i < picture->Pixels().size(); ++i) {
            EXPECT_NEAR(picture->Pixels()[i], i % 4 == 3 ? 255 : 200, 2);
        }
    }
}

/// Damaged files may give any result but must not crash. Builds with sanitizers find more than this one.
TEST(PictureTest, BearsDamagedJpegs) {
    auto file = MakeJpeg(40, 40, false);
    for (size_t length = 0; length < file.size() - 2; length += 7) {
        EXPECT_FALSE(Picture::Decode(std::span(file).first(length))) << "cut after " << length;
    }
    for (size_t at = 2; at < file.size(); ++at) {
        for (auto wrong : {0x00, 0x7F, 0xFF}) {
            auto damaged = file;
            damaged[at] = std::byte(wrong);
            Picture::Decode(damaged);
        }
    }
}

TEST(PictureTest, AChangeIsSeenByItsVersion) {
    Picture picture(1, 1);
    auto before = picture.Version();
    picture.Change()[0] = 255;
    EXPECT_NE(picture.Version(), before);
}

}  // namespace
}  // namespace platform
