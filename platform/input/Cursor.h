#pragma once

#include "platform/core/Reachable.h"

namespace platform {

/// Settings for the mouse pointer, which the window applies in each frame. While Input::holdsMouse is set,
/// the pointer is hidden in any case.
class Cursor : public Reachable<Cursor> {
public:
    bool staysInWindow = false;
    bool isHidden = false;
    void Free() { staysInWindow = isHidden = false; }
};

}  // namespace platform
