#pragma once

#include <functional>

#include "game/base/Static.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Rectangle.h"

namespace Game {

/// Animates objects on a canvas. A new animation replaces the one that runs on the same object, whose
/// onComplete is then not called.
struct UIStuff {
    static inline Static<bool> useTween{true};  ///< false: objects get their end values at once

    using Done = std::function<void()>;
    static void TweenInit() {}  ///< does nothing: animations need no preparation
    static void ModifyAlpha(Image& image, float from, float to, float time, const Done& onComplete = {});
    static void ModifyColor(Image& image, const Color& from, const Color& to, float time);
    static void ModifyLocalScale(SceneObject& object, float from, float to, float time);
    /// `from` and `to` are degrees, clockwise.
    static void ModifyLocalEulerAnglesZ(SceneObject& object, float from, float to, float time);
    static void ModifyAnchoredPosX(Rectangle& place, float from, float to, float time);
};

}  // namespace Game
