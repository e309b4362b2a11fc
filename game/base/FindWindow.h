#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

/// The scene's window of this type, or null.
template <class T>
T* FindWindow() {
    return Core::UI ? Core::UI->GetWindow<T>() : nullptr;
}

/// Lets a routine wait until the scene's window of this type is closed: `co_yield
/// IsClosed<MissionWindow>();`. It doesn't wait if there is no such window. Use this function instead
/// of writing its lambda after co_yield: GCC 12 would destroy the Ref in the lambda twice.
template <class T>
Until IsClosed() {
    return Until(
        [window = Ref<Veltrane::UI::UIElement>(FindWindow<T>())] { return !window || window->IsHidden(); });
}

/// Like IsClosed(), but waits until the window is open.
template <class T>
Until IsVisible() {
    return Until(
        [window = Ref<Veltrane::UI::UIElement>(FindWindow<T>())] { return !window || window->IsVisible(); });
}

}  // namespace Game
