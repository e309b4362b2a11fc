#pragma once

#include "platform/core/Signal.h"
#include "sdk/ui/IWindow.h"

namespace Veltrane::UI {

/// The events of the window manager. They are apart from the hierarchy that raises them, since listeners may
/// join before there is one.
struct WindowEvents {
    Signal<IWindow&> WindowHidden, WindowShown, WindowDisabled, WindowEnabled, WindowWillShow, WindowWillHide;
    Signal<IFocusable&> WindowFocused, WindowUnfocused;
    Signal<IWindow*, IWindow*> HistoryTransitionWillStart, HistoryTransitionEnded;  ///< from, to; may be null
};

}  // namespace Veltrane::UI
