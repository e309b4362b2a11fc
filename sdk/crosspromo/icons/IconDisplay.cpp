#include "sdk/crosspromo/icons/IconDisplay.h"

#include "platform/core/Clock.h"
#include "platform/files/Files.h"
#include "sdk/crosspromo/icons/GifDecoder.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {

IconDisplay::IconDisplay(std::string id, std::string assetPath, std::function<void(bool)> shownCallback)
    : id(std::move(id)), assetPath(std::move(assetPath)), shownCallback(std::move(shownCallback)) {
    Load(*this, lifetime).Detach();
}

void IconDisplay::Dispose() {
    lifetime = nullptr;
    frames.clear();
}

/// Reads the pictures of an icon. If a GIF file is damaged, returns the pictures before the damage.
IconDisplay::Frames IconDisplay::ReadFrames(const std::string& path) {
    auto file = Files::ReadBytes(path);
    Frames frames;
    if (!path.ends_with(".gif")) {
        if (auto picture = Picture::Decode(file)) frames.push_back({0, picture});
        return frames;
    }
    try {
        GifDecoder decoder(file);
        size_t bytes = 0;
        while (auto image = decoder.NextImage()) {
            bytes += image->rawImage->size() * sizeof(uint32_t);
            if (bytes > MaxFrameBytes) break;
            frames.push_back({image->delayInMilliseconds, image->CreateTexture()});
        }
    } catch (const GifError& error) {
        Log::WarningFormat("[CP] A moving icon is damaged: {0}", error.what());
    }
    return frames;
}

Task<> IconDisplay::Load(IconDisplay& display, std::weak_ptr<int> lifetime) {
    auto before = Clock::Current().Stopwatch();
    Frames frames;
    try {
        auto reading = InBackground([path = display.assetPath] { return ReadFrames(path); });
        frames = co_await reading;
    } catch (const FileError& error) {
        Log::WarningFormat("[CP] An icon can't be read: {0}", error.what());
    }
    if (lifetime.expired()) co_return;
    auto took = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::Current().Stopwatch() - before);
    if (frames.size() > 1) Log::InfoFormat("Gif loaded in {0}ms.", took.count());
    display.frames = std::move(frames);
    display.shownSince = Clock::Current().Time();
    display.shownCallback(display.IsReady());
}

/// Uses game time, so an animated icon stops while the game is paused.
std::shared_ptr<Picture> IconDisplay::Tex() {
    if (frames.empty()) return nullptr;
    auto now = Clock::Current().Time();
    if (now - shownSince > frames[shown].delayInMilliseconds / 1000.0) {
        shownSince = now;
        shown = (shown + 1) % frames.size();
    }
    return frames[shown].texture;
}

}  // namespace Veltrane::CrossPromo
