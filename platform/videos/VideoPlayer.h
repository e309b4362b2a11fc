#pragma once

#include <memory>
#include <string>

#include "platform/pictures/Picture.h"
#include "platform/scene/Component.h"
#include "platform/videos/Video.h"

namespace platform {

/// Plays a silent video of the device into a picture that others show. It runs on real time: a pause of the
/// game doesn't stop it.
///
///     player->target = std::make_shared<Picture>(512, 512);
///     player->Ended.Add(…);
///     player->Play("/…/square.webm");
class VideoPlayer : public Component {
public:
    std::shared_ptr<Picture> target;  ///< none: the first film gets one of its own size
    bool isLooping = false;
    Signal<> Ended;  ///< also at each end of one that loops

    /// From its beginning, in place of what it played. False, and nothing to see, when it can't be played.
    bool Play(const std::string& path);
    bool Play(std::unique_ptr<Video> opened);  ///< none: false
    void Stop() { video = nullptr; }
    bool IsPlaying() const { return video != nullptr; }

    void OnFrame() override;

private:
    std::unique_ptr<Video> video;
    double seconds = 0;
};

}  // namespace platform
