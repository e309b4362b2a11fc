#pragma once

#include "platform/canvas/CanvasPart.h"

namespace platform {

/// Shows what is on and below its object only within its rectangle; outside, nothing is touched either. A
/// turned rectangle clips by the upright one around it, and of round ones within each other the innermost
/// has round corners.
class ClipArea : public CanvasPart {
public:
    ClipArea() : CanvasPart(Role::Clip) {}
    static void Describe(TypeBuilder<ClipArea>& type);

    float Radius() const { return radius; }  ///< of its corners, at most half its size

    CanvasClip Within(const CanvasClip& outer) const;

private:
    float radius = 0;
};

}  // namespace platform
