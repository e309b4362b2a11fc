/*
 * Measures how loud each frequency is in a short stretch of one channel of a clip. ReadSpectrum
 * fades the samples with WeightAt, lets Transform turn them into frequencies in place, and scales
 * the magnitudes of the first half. The buffer is allocated per call, so nothing is kept between
 * calls.
 */
#include "platform/audio/Spectrum.h"

#include <bit>
#include <cmath>
#include <complex>
#include <numbers>
#include <vector>

#include "platform/audio/Audio.h"
#include "platform/core/Errors.h"

namespace platform {
namespace {

constexpr float Pi = std::numbers::pi_v<float>;
using Numbers = std::vector<std::complex<float>>;

/// The factor by which the window function multiplies a sample. `place` is the sample's place among the
/// analysed ones: 0 at the first, 1 at the end.
float WeightAt(float place, SpectrumWindow window) {
    auto wave = [&](int times) { return std::cos(2 * Pi * float(times) * place); };
    switch (window) {
        case SpectrumWindow::Triangle:
            return 1 - std::abs(2 * place - 1);
        case SpectrumWindow::Hamming:
            return 0.54f - 0.46f * wave(1);
        case SpectrumWindow::Hanning:
            return 0.5f - 0.5f * wave(1);
        case SpectrumWindow::Blackman:
            return 0.42f - 0.5f * wave(1) + 0.08f * wave(2);
        case SpectrumWindow::BlackmanHarris:
            return 0.35875f - 0.48829f * wave(1) + 0.14128f * wave(2) - 0.01168f * wave(3);
        default:
            return 1;
    }
}

/// Fast Fourier transform, in place. The size has to be a power of two.
void Transform(Numbers& numbers) {
    auto count = numbers.size();
    // Puts the numbers in bit-reversed order, which the loops below need to work in place.
    // `mirrored` counts up from the highest bit: with 8 numbers it runs 4, 2, 6, 1, 5, 3, 7. The
    // check i < mirrored swaps each pair once; otherwise 1 and 4 would be swapped back.
    for (size_t i = 1, mirrored = 0; i < count; ++i) {
        auto bit = count / 2;
        for (; mirrored & bit; bit /= 2) mirrored ^= bit;
        mirrored ^= bit;
        if (i < mirrored) std::swap(numbers[i], numbers[mirrored]);
    }
    for (size_t length = 2; length <= count; length *= 2) {
        auto half = length / 2;
        for (size_t k = 0; k < half; ++k) {
            auto turn = std::polar(1.0f, -2 * Pi * float(k) / float(length));
            for (size_t i = k; i < count; i += length) {
                auto other = numbers[i + half] * turn;
                numbers[i + half] = numbers[i] - other;
                numbers[i] += other;
            }
        }
    }
}

}  // namespace

void ReadSpectrum(const Clip& clip, float time, int channel, SpectrumWindow window, std::span<float> values) {
    if (!std::has_single_bit(values.size()) || values.size() < 64 || values.size() > 8192)
        throw ArgumentError("A spectrum has 64 to 8192 values, a power of two.");
    if (channel < 0 || channel >= clip.Channels()) throw ArgumentOutOfRangeError("channel");

    Numbers numbers(values.size() * 2);
    auto samples = clip.Samples();
    // For 1024 values at 1 s and 44100 Hz, this is 44100 - 2048 = 42052. It is negative near the
    // clip's start; places outside the clip stay 0 below.
    auto begin = int64_t(time * float(clip.Rate())) - int64_t(numbers.size());
    float weights = 0;
    for (size_t i = 0; i < numbers.size(); ++i) {
        auto weight = WeightAt(float(i) / float(numbers.size()), window);
        weights += weight;
        auto at = (begin + int64_t(i)) * clip.Channels() + channel;
        if (at >= 0 && at < int64_t(samples.size())) numbers[i] = float(samples[size_t(at)]) / 32768 * weight;
    }
    Transform(numbers);
    // The input is real, so the second half mirrors the first and is dropped. A tone's strength is
    // split between both halves, hence the 2; dividing by the sum of the weights undoes the
    // window's damping.
    for (size_t i = 0; i < values.size(); ++i) values[i] = std::abs(numbers[i]) * 2 / weights;
}

}  // namespace platform
