#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/pictures/Picture.h"

namespace platform {

class Film;
class FilmDecoder;

/// A video without sound: VP8 in WebM or H.264 in MP4. Its pictures are kept compressed, and each is decoded
/// only when it is due.
class Video {
public:
    /// Reads a video file. Returns null if the file is damaged or has another format. Also returns null if
    /// there is too much to decode within a second, see HasTooManyAtOnce() in Video.cpp.
    static std::unique_ptr<Video> Open(std::span<const std::byte> file);
    ~Video();

    int Width() const;
    int Height() const;
    double Length() const;  ///< seconds

    /// Draws the video's picture for this time into `on`, scaled to the size of `on`. Does nothing if the
    /// last call has drawn the same picture, so always pass the same `on`. Going back in time is slow,
    /// because all pictures are decoded again from the start. Returns false if the video is damaged.
    bool Show(double seconds, Picture& on);

private:
    explicit Video(std::unique_ptr<Film> film);

    std::unique_ptr<Film> film;
    std::unique_ptr<FilmDecoder> decoder;
    size_t shown = 0;               ///< how many pictures the decoder has given
    std::vector<uint32_t> columns;  ///< for each column of the target, the column of the video's picture
};

}  // namespace platform
