#pragma once

#include <cstdint>
#include <string>
#include <vector>

inline std::string Number(uint32_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; ++i) text += char(value >> (8 * i));
    return text;
}

/// A WAV file of 16-bit samples. `claimed` is the number of bytes that its header states.
inline std::string MakeWave(const std::vector<int16_t>& samples, uint16_t channels, uint32_t claimed) {
    auto format = Number(1, 2) + Number(channels, 2) + Number(8000, 4) + Number(16000u * channels, 4) +
                  Number(2u * channels, 2) + Number(16, 2);
    std::string data;
    for (auto sample : samples) data += Number(uint16_t(sample), 2);
    return "RIFF" + Number(36 + claimed, 4) + "WAVEfmt " + Number(16, 4) + format + "data" +
           Number(claimed, 4) + data;
}
