#pragma once

#include <functional>

#include "game/base/Static.h"
#include "platform/canvas/Image.h"

namespace Game {

/// Covers the screen for as long as anybody wants it.
class UIFadeImage : public Component {
public:
    static void Describe(TypeBuilder<UIFadeImage>& type);

    static inline Static<WeakRef<UIFadeImage>> instance;

    Ref<Image> _fadeImage;
    float _tweenTime = 0.5f;  ///< seconds from nothing to all

    void Show(float targetAlpha, const std::function<void()>& onComplete = {});
    void Hide();
    void OnCreate() override;

private:
    static inline Static<int32_t> _queue{0};  ///< who wants it
};

}  // namespace Game
