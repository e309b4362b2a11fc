#pragma once

#include <functional>

#include "platform/core/Task.h"
#include "sdk/crosspromo/icons/GifImage.h"

namespace Veltrane::CrossPromo {

/// Loads an icon's file on another thread and provides the picture to show. For an animated GIF, Tex()
/// returns its pictures in turn.
class IconDisplay {
public:
    struct DisplayFrame {
        int32_t delayInMilliseconds;
        std::shared_ptr<Picture> texture;
    };
    /// Limit for all pictures of an animated icon together. Further pictures are left out.
    static constexpr size_t MaxFrameBytes = 32'000'000;

    /// Starts to load the file. `shownCallback` is called once, with false if there is nothing to show, but
    /// never after Dispose().
    IconDisplay(std::string id, std::string assetPath, std::function<void(bool isShown)> shownCallback);
    ~IconDisplay() { Dispose(); }
    IconDisplay(const IconDisplay&) = delete;
    IconDisplay& operator=(const IconDisplay&) = delete;
    void Dispose();

    /// The picture to show now; null until the file is loaded. Call it in each frame to animate the icon.
    std::shared_ptr<Picture> Tex();
    bool IsReady() const { return !frames.empty(); }

    const std::string id;

private:
    using Frames = std::vector<DisplayFrame>;
    static Frames ReadFrames(const std::string& path);
    static Task<> Load(IconDisplay& display, std::weak_ptr<int> lifetime);

    std::string assetPath;
    std::function<void(bool)> shownCallback;
    Frames frames;
    size_t shown = 0;       ///< index of the current frame
    double shownSince = 0;  ///< game time in seconds
    /// Load() holds a weak_ptr to it and ends when Dispose() resets it.
    std::shared_ptr<int> lifetime = std::make_shared<int>();
};

}  // namespace Veltrane::CrossPromo
