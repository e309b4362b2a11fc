#include "platform/videos/VideoPlayer.h"

#include <cmath>

#include "platform/core/Clock.h"
#include "platform/files/Files.h"

namespace platform {

bool VideoPlayer::Play(const std::string& path) {
    Stop();
    std::unique_ptr<Video> opened;
    try {
        opened = Video::Open(Files::ReadBytes(path));
    } catch (const FileError& error) {
        EngineLog::Warning(std::string("No video: ") + error.what());
        return false;
    }
    if (!opened) EngineLog::Warning("This is no video that can be played: " + path);
    return Play(std::move(opened));
}

bool VideoPlayer::Play(std::unique_ptr<Video> opened) {
    video = std::move(opened);
    seconds = 0;
    if (video && !target) target = std::make_shared<Picture>(video->Width(), video->Height());
    if (video && !video->Show(0, *target)) Stop();
    return IsPlaying();
}

void VideoPlayer::OnFrame() {
    if (!video) return;
    seconds += Clock::Current().UnscaledDelta();
    auto hasEnded = seconds >= video->Length();
    if (hasEnded && isLooping) seconds = std::fmod(seconds, video->Length());
    if (hasEnded && !isLooping) {
        Stop();
    } else if (!video->Show(seconds, *target)) {
        EngineLog::Warning("A video is damaged and ends early.");
        Stop();
        hasEnded = true;
    }
    if (hasEnded) Ended.Raise();
}

}  // namespace platform
