/*
 * Swaps Xlib's process-wide error handler for one that does nothing, and restores the previous one
 * on destruction.
 */
#include "platform/desktop/DisplayErrors.h"

#include <X11/Xlib.h>

namespace platform {

static XErrorHandler handlerBefore = nullptr;

DisplayErrors::DisplayErrors() {
    handlerBefore = XSetErrorHandler([](Display*, XErrorEvent*) { return 0; });
}

DisplayErrors::~DisplayErrors() { XSetErrorHandler(handlerBefore); }

}  // namespace platform
