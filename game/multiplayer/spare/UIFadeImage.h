#pragma once

#include <functional>

#include "game/base/Static.h"
#include "platform/canvas/Image.h"

namespace Game {

/// Fades in an image that covers the screen. It fades out when Hide() was called as often as Show().
class UIFadeImage : public Component {
public:
    static void Describe(TypeBuilder<UIFadeImage>& type);

    static inline Static<WeakRef<UIFadeImage>> instance;

    Ref<Image> _fadeImage;
    float _tweenTime = 0.5f;  ///< seconds from transparent to opaque

    void Show(float targetAlpha, const std::function<void()>& onComplete = {});
    void Hide();
    void OnCreate() override;

private:
    /// Number of calls of Show() that weren't followed by their Hide() yet.
    static inline Static<int32_t> _queue{0};
};

}  // namespace Game
