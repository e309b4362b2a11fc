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

/// A silent video: VP8 in WebM or H.264 in MP4, which browsers and phones play as well. Its pictures stay
/// packed until their time comes.
class Video {
public:
    /// Null when it is damaged, of another kind, or has more than 300 pictures within a second.
    static std::unique_ptr<Video> Open(std::span<const std::byte> file);
    ~Video();

    int Width() const;
    int Height() const;
    double Length() const;  ///< seconds

    /// Draws what is due at that time over the whole picture, unless it stands there already. Going back
    /// costs all pictures from the beginning on. False when the video is damaged there.
    bool Show(double seconds, Picture& on);

private:
    explicit Video(std::unique_ptr<Film> film);

    std::unique_ptr<Film> film;
    std::unique_ptr<FilmDecoder> decoder;
    size_t shown = 0;  ///< how many pictures the decoder has given
    std::vector<uint32_t> columns;
};

}  // namespace platform
