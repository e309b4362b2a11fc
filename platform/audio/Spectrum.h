#pragma once

#include <span>

namespace platform {

class Clip;

/// How a piece of a sound is faded at both ends before it is taken apart.
enum class SpectrumWindow { Rectangular, Triangle, Hamming, Hanning, Blackman, BlackmanHarris };

/// How loud each pitch is in the piece of the clip that ends at the time: evenly from 0 to half the clip's
/// rate, a pure tone at full volume gives 1. Throws ArgumentError unless there are 64 to 8192 values, a power
/// of two.
void ReadSpectrum(const Clip& clip, float time, int channel, SpectrumWindow window, std::span<float> values);

}  // namespace platform
