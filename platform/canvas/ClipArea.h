#pragma once

#include "platform/canvas/CanvasPart.h"

namespace platform {

/// Clips everything on and below its object to its rectangle: what lies outside is invisible and can't be
/// touched. A rotated rectangle clips to its bounding box. If several areas with round corners lie inside
/// each other, only the innermost of them gets its round corners.
class ClipArea : public CanvasPart {
public:
    ClipArea() : CanvasPart(Role::Clip) {}
    static void Describe(TypeBuilder<ClipArea>& type);

    float Radius() const { return radius; }  ///< of the corners, in the canvas's units

    CanvasClip Within(const CanvasClip& outer) const;  ///< the part of `outer` inside this area

private:
    float radius = 0;
};

}  // namespace platform
