#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/canvas/Image.h"

namespace Game {

/// Shows a series of pictures on the Image on the same object.
class ImageAnimator : public Component {
public:
    static void Describe(TypeBuilder<ImageAnimator>& type);
    using Pictures = std::vector<std::shared_ptr<Picture>>;

    Pictures frameArray;
    float framerate = 0.1f;  ///< seconds per picture (despite its name)
    bool loop = false;

    Signal<ImageAnimator&> OnAnimationLoopedFirstTime;  ///< raised after the first pass only
    Signal<ImageAnimator&> OnAnimationLooped;

    int32_t currentFrame = 0;
    float timer = 0;
    WeakRef<Image> image;
    bool isPlaying = false;
    int32_t loopCounter = 0;  ///< passes since the start

    /// Starts with the first picture. The parameter `loop` is ignored, the field of that name is used.
    void PlayAnimation(const Pictures& pictures, float secondsPerFrame, bool loop);
    void StopPlaying() { isPlaying = false; }

    void OnCreate() override;
    void OnFrame() override;
};

/// Shows one of several panels, and the next one whenever the toggle on the same object changes.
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
