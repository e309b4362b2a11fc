#pragma once

#include "platform/core/Signal.h"
#include "sdk/ui/IWindow.h"

namespace Veltrane::UI {

/// The events of the window manager. The Hierarchy raises them, but doesn't contain them, because handlers
/// may be added before it exists.
struct WindowEvents {
    Signal<IWindow&> WindowHidden, WindowShown, WindowDisabled, WindowEnabled, WindowWillShow, WindowWillHide;
    Signal<IFocusable&> WindowFocused, WindowUnfocused;
    /// Arguments: the previous and the next top window; either may be null.
    Signal<IWindow*, IWindow*> HistoryTransitionWillStart, HistoryTransitionEnded;
};

}  // namespace Veltrane::UI
