#pragma once

#include "platform/canvas/CanvasPart.h"

namespace platform {

/// Shows what is on and below its object only within its rectangle; outside, nothing is touched either. A
/// turned rectangle clips by the upright one around it.
class ClipArea : public CanvasPart {
public:
    ClipArea() : CanvasPart(Role::Clip) {}
    Rect OnScreen() const;  ///< in pixels
};

}  // namespace platform
