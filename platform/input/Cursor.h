#pragma once

#include "platform/core/Reachable.h"

namespace platform {

/// What the window does with the mouse's arrow, beside Input::holdsMouse: that takes it away altogether.
class Cursor : public Reachable<Cursor> {
public:
    bool staysInWindow = false;
    bool isHidden = false;
    void Free() { staysInWindow = isHidden = false; }
};

}  // namespace platform
