#pragma once

#include <string>

#include "platform/core/Routine.h"
#include "sdk/ui/IWindow.h"

namespace Veltrane::UI {

// For routines: `co_yield WaitForWindowShow("Shop");` asks for the window and goes on when it stands, or when
// the request came to nothing. A key that nobody has ends the wait at once.

Until WaitForWindowShow(IWindow* window);
Until WaitForWindowShow(const std::string& windowKey);
Until WaitForWindowHide(IWindow* window);
Until WaitForWindowHide(const std::string& windowKey);

}  // namespace Veltrane::UI
