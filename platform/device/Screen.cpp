#include "platform/device/Screen.h"

#include <utility>

namespace platform {

void Screen::Resize(int newWidth, int newHeight, const Rect& newSafeArea) {
    if (width == newWidth && height == newHeight && safeArea == newSafeArea) return;
    width = newWidth;
    height = newHeight;
    safeArea = newSafeArea;
    Changed.RaiseLogged("Error in a change of the screen: ");
}

void Screen::SetMirrored(bool value) {
    if (std::exchange(isMirrored, value) != value) Changed.RaiseLogged("Error in a change of the screen: ");
}

}  // namespace platform
