#pragma once

#include <functional>

#include "platform/core/Routine.h"
#include "sdk/crosspromo/icons/GifImage.h"
#include "sdk/host/BehaviourHost.h"

namespace Veltrane::CrossPromo {

/// An icon's file as pictures: one, or those of a moving one by turns. Files are read on another thread.
class IconDisplay {
public:
    struct DisplayFrame {
        int32_t delayInMilliseconds;
        std::shared_ptr<Picture> texture;
    };
    /// Of a moving icon's pictures in all; what would go beyond that is left out.
    static constexpr size_t MaxFrameBytes = 32'000'000;

    /// Tells whether there is anything to see, once, but not after Dispose().
    IconDisplay(Host::IBehaviourHostService* host, std::string id, std::string assetPath,
                std::function<void(bool isShown)> shownCallback);
    ~IconDisplay() { Dispose(); }
    IconDisplay(const IconDisplay&) = delete;
    IconDisplay& operator=(const IconDisplay&) = delete;
    void Dispose();

    /// As it looks now; none before it is there.
    const std::shared_ptr<Picture>& Tex() const { return texture; }
    bool IsReady() const { return texture != nullptr; }

    const std::string id;

private:
    using Frames = std::vector<DisplayFrame>;
    static Frames ReadFrames(const std::string& path);
    static Task<> Load(IconDisplay& display, std::weak_ptr<int> life);
    static Routine Cycle(IconDisplay& display);

    Host::IBehaviourHostService* host;
    std::string assetPath;
    std::function<void(bool)> shownCallback;
    Frames frames;
    std::shared_ptr<Picture> texture;
    Routine cycling;
    std::shared_ptr<int> life = std::make_shared<int>();
};

}  // namespace Veltrane::CrossPromo
