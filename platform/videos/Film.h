#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

namespace platform {

/// A decoded picture in the format YUV 4:2:0: the brightness (Y) in full size, and two planes for the colours
/// (U and V) in half the width and height. The planes belong to the decoder.
struct UnpackedPicture {
    const uint8_t *bright = nullptr, *blue = nullptr, *red = nullptr;
    int brightStride = 0, colourStride = 0;  ///< bytes from one row to the next
    int width = 0, height = 0;
};

/// Decodes the pictures of a film in the order in which they are shown.
class FilmDecoder {
public:
    virtual ~FilmDecoder() = default;
    /// Returns the next picture, which is valid until the next call. Null at the end of the film, or if the
    /// next picture is damaged.
    virtual const UnpackedPicture* Next() = 0;
};

/// The encoded pictures of a video file.
class Film {
public:
    // Limits for each picture. Without them, a damaged file of a few bytes could need gigabytes of memory.
    static constexpr int LargestSide = 2048;           ///< pixels
    static constexpr size_t LargestPicture = 4 << 20;  ///< bytes of the encoded picture

    virtual ~Film() = default;
    /// Returns a decoder that starts at the first picture. It must not outlive the film.
    virtual std::unique_ptr<FilmDecoder> Begin() const = 0;

    std::vector<double> times;  ///< seconds at which the pictures appear, ascending
    double length = 0;          ///< seconds
    int width = 0, height = 0;  ///< no picture is larger, except for the codec's rounding
};

// Both functions return null if the file is damaged or has another format.
std::unique_ptr<Film> ReadWebm(std::span<const uint8_t> file);
std::unique_ptr<Film> ReadMp4(std::span<const uint8_t> file);

}  // namespace platform
