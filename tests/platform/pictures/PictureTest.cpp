#include <gmock/gmock.h>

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

TEST(PictureTest, AChangeIsSeenByItsVersion) {
    Picture picture(1, 1);
    auto before = picture.Version();
    picture.Change()[0] = 255;
    EXPECT_NE(picture.Version(), before);
}

}  // namespace
}  // namespace platform
