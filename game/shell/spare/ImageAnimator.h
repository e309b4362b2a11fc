#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"

namespace Game {

/// Flips the image beside it through pictures.
class ImageAnimator : public Component {
public:
    static void Describe(TypeBuilder<ImageAnimator>& type);
    using Pictures = std::vector<std::shared_ptr<Picture>>;

    Pictures frameArray;
    float framerate = 0.1f;  ///< seconds that each picture stays
    bool loop = false;

    Signal<ImageAnimator&> OnAnimationLoopedFirstTime;  ///< a pass has ended
    Signal<ImageAnimator&> OnAnimationLooped;

    int32_t currentFrame = 0;
    float timer = 0;
    WeakRef<Image> image;
    bool isPlaying = false;
    int32_t loopCounter = 0;  ///< passes since it began

    /// Whether it goes round stays what the scene says.
    void PlayAnimation(const Pictures& pictures, float secondsPerFrame, bool loop);
    void StopPlaying() { isPlaying = false; }

    void OnCreate() override;
    void OnFrame() override;
};

/// Shows one of several panels, the next one each time the toggle beside it changes.
class SwitchPanels : public Component {
public:
    static void Describe(TypeBuilder<SwitchPanels>& type);

    std::vector<Ref<SceneObject>> Panels;
    int32_t activePanel = 0;

    void OnToggleClick(bool isActive);

    void OnCreate() override;

private:
    ScopedConnection changes;
};

}  // namespace Game
