#pragma once

#include <functional>

#include "game/base/Static.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Rectangle.h"

namespace Game {

/// Changes over time of what is on a canvas. A new one ends whatever runs on the object.
struct UIStuff {
    static inline Static<bool> useTween{true};  ///< otherwise all comes to its end at once

    using Done = std::function<void()>;
    static void TweenInit() {}  ///< nothing has to be prepared
    static void ModifyAlpha(Image& image, float from, float to, float time, const Done& onComplete = {});
    static void ModifyColor(Image& image, const Color& from, const Color& to, float time);
    static void ModifyLocalScale(SceneObject& object, float from, float to, float time);
    /// Clockwise.
    static void ModifyLocalEulerAnglesZ(SceneObject& object, float from, float to, float time);
    static void ModifyAnchoredPosX(Rectangle& place, float from, float to, float time);
};

}  // namespace Game
