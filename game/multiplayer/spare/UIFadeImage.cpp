#include "game/multiplayer/spare/UIFadeImage.h"

#include <cmath>

#include "game/multiplayer/spare/UIStuff.h"
#include "platform/core/TypeSource.h"

namespace Game {

void UIFadeImage::Describe(TypeBuilder<UIFadeImage>& type) {
    type.Field<&UIFadeImage::_fadeImage>()
        .Field<&UIFadeImage::_tweenTime>()
        .Method("Hide", &UIFadeImage::Hide)
        .Method("Show", [](UIFadeImage& fade, float targetAlpha) { fade.Show(targetAlpha); });
}

/// Resets the number of open calls of Show(). Callers in the last scene no longer exist and won't call
/// Hide().
void UIFadeImage::OnCreate() {
    if (*instance) throw NotSupportedError("instance");
    instance = this;
    _queue = 0;
}

void UIFadeImage::Show(float targetAlpha, const std::function<void()>& onComplete) {
    ++*_queue;
    if (!_fadeImage) return;
    _fadeImage->Owner().SetActive(true);
    auto now = _fadeImage->OwnColor().alpha;
    UIStuff::ModifyAlpha(*_fadeImage, now, targetAlpha, std::abs(_tweenTime * (targetAlpha - now)),
                         onComplete);
}

void UIFadeImage::Hide() {
    --*_queue;
    if (!_fadeImage || !_fadeImage->Owner().IsActive() || *_queue > 0) return;
    auto now = _fadeImage->OwnColor().alpha;
    UIStuff::ModifyAlpha(*_fadeImage, now, 0, _tweenTime * now,
                         [image = _fadeImage.Get()] { image->Owner().SetActive(false); });
}

void RegisterUIFadeImage(TypeRegistry& types) { AddComponent<UIFadeImage>(types, "Game.UIFadeImage"); }

}  // namespace Game
