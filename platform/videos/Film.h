#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace platform {

/// A picture as films have it: brightness and colours lie apart, the latter in half the size.
struct UnpackedPicture {
    const uint8_t *bright = nullptr, *blue = nullptr, *red = nullptr;
    int brightStride = 0, colourStride = 0;
    int width = 0, height = 0;
};

/// Unpacks a film's pictures one after the other, as they are seen.
class FilmDecoder {
public:
    virtual ~FilmDecoder() = default;
    /// It lives until the next call. None when the film is damaged there.
    virtual const UnpackedPicture* Next() = 0;
};

/// What a file holds: packed pictures.
class Film {
public:
    // A few bytes may ask for gigabytes.
    static constexpr int LargestSide = 2048;
    static constexpr size_t LargestPicture = 4 << 20;  ///< packed

    virtual ~Film() = default;
    virtual std::unique_ptr<FilmDecoder> Begin() const = 0;  ///< must not outlive the film

    std::vector<double> times;  ///< in seconds, from which the pictures are seen; ascending
    double length = 0;
    int width = 0, height = 0;
};

/// None when it is damaged or of another kind.
std::unique_ptr<Film> ReadWebm(std::span<const uint8_t> file);
std::unique_ptr<Film> ReadMp4(std::span<const uint8_t> file);

}  // namespace platform
