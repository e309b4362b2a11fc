#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

/// The scene's window of the type; none when it has none.
template <class T>
T* FindWindow() {
    return Core::UI ? Core::UI->GetWindow<T>() : nullptr;
}

/// For a routine: the scene's window is closed, or it has none. It is looked for once and asked in every
/// frame. (Made in a function, since GCC 12 ends a Ref twice that is made within a co_yield.)
template <class T>
Until IsClosed() {
    return Until(
        [window = Ref<Veltrane::UI::UIElement>(FindWindow<T>())] { return !window || window->IsHidden(); });
}

/// The same for one that is open.
template <class T>
Until IsVisible() {
    return Until(
        [window = Ref<Veltrane::UI::UIElement>(FindWindow<T>())] { return !window || window->IsVisible(); });
}

}  // namespace Game
