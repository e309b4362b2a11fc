#include <algorithm>
#include <gmock/gmock.h>
#include <string>

#include "platform/audio/Audio.h"
#include "platform/files/Files.h"
#include "tests/support/Wave.h"

namespace platform {
namespace {

std::shared_ptr<Clip> Decode(const std::string& file) { return Clip::Decode(std::as_bytes(std::span(file))); }

TEST(ClipTest, KeepsSamplesChannelsAndLength) {
    auto clip = Decode(MakeWave({0, 16384, -16384, 32767}, 2, 8));
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->Channels(), 2);
    EXPECT_EQ(clip->Rate(), 8000);
    EXPECT_FLOAT_EQ(clip->Length(), 2 / 8000.0f);
    EXPECT_THAT(clip->Samples(),
                testing::Pointwise(testing::Truly([](auto pair) {
                                       return std::abs(std::get<0>(pair) - std::get<1>(pair)) <= 1;
                                   }),
                                   {0, 16384, -16384, 32767}));
}

TEST(ClipTest, ReadsAllKindsOfFiles) {
    for (auto name : {"beep.ogg", "beep.mp3", "beep.aif", "beep.flac", "beep.mod"}) {
        auto clip = Clip::Decode(Files::ReadBytes(std::string("tests/fuzz/sounds/") + name));
        ASSERT_TRUE(clip) << name;
        EXPECT_GT(clip->Length(), 0.04f) << name;
        EXPECT_LT(clip->Length(), 0.5f) << name;
        EXPECT_GT(std::ranges::max(clip->Samples()), 1000) << name;
    }
}

TEST(ClipTest, DamagedFilesNeverCrash) {
    auto file = MakeWave({1, 2, 3, 4}, 1, 8);
    EXPECT_FALSE(Decode(""));
    EXPECT_FALSE(Decode("no sound at all"));
    EXPECT_FALSE(Decode(file.substr(0, 40)));
    EXPECT_FALSE(Decode(MakeWave({1, 2, 3, 4, 5, 6}, 6, 12)));
    auto cut = Decode(MakeWave({1, 2, 3, 4}, 1, 0x7ffffff0));
    ASSERT_TRUE(cut);
    EXPECT_EQ(cut->Samples().size(), 4u);
}

}  // namespace
}  // namespace platform
