#pragma once

#include <span>

namespace platform {

class Clip;

/// Window functions: how samples are faded at both ends before the Fourier transform.
enum class SpectrumWindow { Rectangular, Triangle, Hamming, Hanning, Blackman, BlackmanHarris };

/// Fills `values` with the loudness of each frequency, from 0 to half the clip's sample rate in equal steps.
/// A pure tone at full volume gives 1. It analyses the 2 * values.size() samples before `time` (seconds).
/// Throws ArgumentError unless the number of values is a power of two from 64 to 8192.
void ReadSpectrum(const Clip& clip, float time, int channel, SpectrumWindow window, std::span<float> values);

}  // namespace platform
