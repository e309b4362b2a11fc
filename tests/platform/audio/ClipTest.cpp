#include <gmock/gmock.h>
#include <string>

#include "platform/audio/Audio.h"

namespace platform {
namespace {

std::string Number(uint32_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += char(value >> (8 * i));
    return text;
}

/// A WAV file of 16-bit samples that claims to hold so many bytes of them.
std::string MakeWave(const std::vector<int16_t>& samples, uint16_t channels, uint32_t claimed) {
    auto format = Number(1, 2) + Number(channels, 2) + Number(8000, 4) + Number(16000u * channels, 4) +
                  Number(2u * channels, 2) + Number(16, 2);
    std::string data;
    for (auto sample : samples) data += Number(uint16_t(sample), 2);
    return "RIFF" + Number(36 + claimed, 4) + "WAVEfmt " + Number(16, 4) + format + "data" +
           Number(claimed, 4) + data;
}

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
