#pragma once

#include <memory>

#include "platform/canvas/Canvases.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// What has changed on a canvas since it was last drawn. The canvas shares this object with its parts, which
/// set the flags.
struct CanvasChanges {
    bool look = true;  ///< how a part looks, for example its colour
    /// A part has moved, or a group or clip area has changed. Canvases inside this one are updated, too.
    bool places = true;
    bool parts = true;                     ///< parts were added, removed or reordered
    std::shared_ptr<CanvasChanges> outer;  ///< changes of the canvas around this one, or null

    bool HavePartsChanged() const { return parts || (outer && outer->HavePartsChanged()); }
    bool HavePlacesChanged() const { return places || (outer && outer->HavePlacesChanged()); }
};

/// Base class of the components that a canvas works with, for example graphics, groups and clip areas. It
/// tells the canvas what has changed. Overrides of OnEnable() and OnDisable() must call those of this class.
class CanvasPart : public Component {
public:
    void OnEnable() override {
        canvases = &Canvases::Current();
        ChangeParts();
    }
    void OnDisable() override { ChangeParts(); }

protected:
    enum class Role : uint8_t { Rectangle, Graphic, Group, Clip, Stack, Canvas, Raycaster };
    explicit CanvasPart(Role role) : role(role) {}

    /// Call this after a change of the part's look, or ChangePlaces() after a change of its place. While the
    /// part is inactive, both do nothing: the canvas is updated when the part becomes active.
    void ChangeLook() {
        if (shownBy && IsActive()) shownBy->look = true, ++canvases->changeCount;
    }
    void ChangePlaces() {
        if (shownBy && IsActive()) shownBy->places = true, ++canvases->changeCount;
    }
    /// Call this when the part was moved to another canvas or to another place in the drawing order. Also
    /// updates the canvas that the part has left.
    void ChangeParts();

private:
    friend class Canvas;
    Canvases* canvases = nullptr;            ///< null until the part is enabled or found by a canvas
    std::shared_ptr<CanvasChanges> shownBy;  ///< change flags of the canvas that draws this part, or null
    Role role;
};

}  // namespace platform
