#include <algorithm>
#include <cmath>
#include <cstring>
#include <libopenmpt/libopenmpt.hpp>
#include <sndfile.h>
#include <sstream>

#include "platform/audio/Audio.h"

namespace platform {
namespace {

/// Callbacks that let libsndfile read a file in memory.
struct MemoryFile {
    std::span<const std::byte> bytes;
    sf_count_t at = 0;

    static MemoryFile& From(void* user) { return *static_cast<MemoryFile*>(user); }
    static sf_count_t Size(void* user) { return sf_count_t(From(user).bytes.size()); }
    static sf_count_t Tell(void* user) { return From(user).at; }
    static sf_count_t Seek(sf_count_t offset, int whence, void* user) {
        auto& file = From(user);
        auto base = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? file.at : Size(user);
        file.at = std::clamp<sf_count_t>(base + offset, 0, Size(user));
        return file.at;
    }
    static sf_count_t Read(void* to, sf_count_t count, void* user) {
        auto& file = From(user);
        count = std::clamp<sf_count_t>(count, 0, Size(user) - file.at);
        if (count > 0) std::memcpy(to, file.bytes.data() + file.at, size_t(count));
        file.at += count;
        return count;
    }
};

int16_t ToSample(float value) {
    return int16_t(std::lround(std::fmax(-1.0f, std::fmin(value, 1.0f)) * 32767));
}

/// Renders a tracker module (notes and instruments) to samples. Returns null if it is damaged or too long.
std::shared_ptr<Clip> PlayModule(std::span<const std::byte> bytes) {
    constexpr int Rate = 44100;
    constexpr double Longest = 20 * 60;  // seconds; a module of a few kilobytes can play for days
    std::vector<int16_t> samples;
    try {
        std::ostringstream unheard;
        openmpt::module song(bytes.data(), bytes.size(), unheard);
        if (song.get_duration_seconds() > Longest) return nullptr;
        int16_t block[8192];
        while (auto count = song.read_interleaved_stereo(Rate, std::size(block) / 2, block)) {
            samples.insert(samples.end(), block, block + count * 2);
        }
    } catch (const openmpt::exception&) {
        return nullptr;
    }
    return samples.empty() ? nullptr : std::make_shared<Clip>(std::move(samples), 2, Rate);
}

}  // namespace

std::shared_ptr<Clip> Clip::Decode(std::span<const std::byte> bytes) {
    MemoryFile file{bytes};
    SF_VIRTUAL_IO reading{MemoryFile::Size, MemoryFile::Seek, MemoryFile::Read, nullptr, MemoryFile::Tell};
    SF_INFO info{};
    std::unique_ptr<SNDFILE, decltype(&sf_close)> sound(sf_open_virtual(&reading, SFM_READ, &info, &file),
                                                        &sf_close);
    if (!sound) return PlayModule(bytes);
    if (info.channels < 1 || info.channels > 2 || info.samplerate <= 0) return nullptr;

    // Reads block by block and ignores the length in the header: a damaged file may claim any length.
    std::vector<int16_t> samples;
    float block[8192];
    while (auto count = sf_read_float(sound.get(), block, std::size(block))) {
        std::transform(block, block + count, std::back_inserter(samples), ToSample);
    }
    if (samples.empty()) return nullptr;
    return std::make_shared<Clip>(std::move(samples), info.channels, info.samplerate);
}

}  // namespace platform
