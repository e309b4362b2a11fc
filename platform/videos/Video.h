#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "platform/pictures/Picture.h"

namespace platform {

/// A silent video: VP8 in WebM, which browsers and phones play as well. Its pictures stay packed until their
/// time comes.
class Video {
public:
    /// None when it is damaged or of another kind.
    static std::unique_ptr<Video> Open(std::span<const std::byte> file);
    ~Video();

    int Width() const { return width; }
    int Height() const { return height; }
    double Length() const;  ///< seconds

    /// Draws what is due at that time over the whole picture, unless it stands there already. Going back
    /// costs all pictures from the beginning on. False when the video is damaged there.
    bool Show(double seconds, Picture& on);

private:
    struct Frame {
        uint64_t milliseconds = 0;
        std::vector<uint8_t> data;
    };
    class Reader;
    struct Decoder;

    Video();

    std::vector<Frame> frames;
    int width = 0, height = 0;
    std::unique_ptr<Decoder> decoder;
    size_t decoded = 0;  ///< how many frames
    std::vector<uint32_t> columns;
};

}  // namespace platform
