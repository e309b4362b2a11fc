#include <gmock/gmock.h>
#include <numbers>

#include "platform/audio/Audio.h"
#include "platform/audio/Spectrum.h"
#include "platform/core/Errors.h"

namespace platform {
namespace {

TEST(SpectrumTest, FindsATone) {
    constexpr int Rate = 8192;
    std::vector<int16_t> samples;  // the right channel is silent
    for (int i = 0; i < Rate; ++i) {
        samples.push_back(int16_t(16384 * std::sin(2 * std::numbers::pi * 1024 * i / Rate)));
        samples.push_back(0);
    }
    Clip clip(samples, 2, Rate);
    std::vector<float> values(256);
    for (int window = 0; window < 6; ++window) {
        ReadSpectrum(clip, 0.5f, 0, SpectrumWindow(window), values);
        EXPECT_EQ(std::ranges::max_element(values) - values.begin(), 64);
        EXPECT_NEAR(values[64], 0.5f, 0.01f);
        EXPECT_LT(values[100], 0.001f);
    }
    ReadSpectrum(clip, 0.5f, 1, SpectrumWindow::Hanning, values);
    EXPECT_EQ(std::ranges::max(values), 0);
    ReadSpectrum(clip, 0, 0, SpectrumWindow::Hanning, values);
    EXPECT_EQ(std::ranges::max(values), 0) << "nothing has been heard yet";
    EXPECT_THROW(ReadSpectrum(clip, 0, 2, SpectrumWindow::Hanning, values), ArgumentError);
    values.resize(100);
    EXPECT_THROW(ReadSpectrum(clip, 0, 0, SpectrumWindow::Hanning, values), ArgumentError);
}

}  // namespace
}  // namespace platform
