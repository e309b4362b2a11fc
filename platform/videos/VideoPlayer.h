#pragma once

#include <memory>
#include <string>

#include "platform/pictures/Picture.h"
#include "platform/scene/Component.h"
#include "platform/videos/Video.h"

namespace platform {

/// Plays a video file without sound into a Picture, which for example an Image can show. It runs in real
/// time, so it goes on while the game's clock is paused.
///
///     player->target = std::make_shared<Picture>(512, 512);
///     player->Ended.Add(…);
///     player->Play("/…/square.webm");
class VideoPlayer : public Component {
public:
    std::shared_ptr<Picture> target;  ///< if null, Play() creates one in the size of the video
    bool isLooping = false;
    Signal<> Ended;  ///< raised each time the video reaches its end, even if it loops

    /// Plays a video from its start, instead of the current one. Returns false if it can't be played.
    bool Play(const std::string& path);
    bool Play(std::unique_ptr<Video> opened);  ///< returns false for null
    void Stop() { video = nullptr; }
    bool IsPlaying() const { return video != nullptr; }

    void OnFrame() override;

private:
    std::unique_ptr<Video> video;
    double seconds = 0;
};

}  // namespace platform
