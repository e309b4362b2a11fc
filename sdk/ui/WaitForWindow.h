#pragma once

#include <string>

#include "platform/core/Routine.h"
#include "sdk/ui/IWindow.h"

namespace Veltrane::UI {

// For routines: `co_yield WaitForWindowShow("Shop");` shows the window, and waits until it is fully visible
// or the request has failed. If there is no such window, the routine continues at once.

Until WaitForWindowShow(IWindow* window);
Until WaitForWindowShow(const std::string& windowKey);
Until WaitForWindowHide(IWindow* window);
Until WaitForWindowHide(const std::string& windowKey);

}  // namespace Veltrane::UI
