#pragma once

#include <memory>

#include "platform/canvas/Canvases.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// What a canvas has to renew before it is drawn again. The canvas shares it with its parts.
struct CanvasChanges {
    bool look = true;    ///< of some part
    bool places = true;  ///< where parts are and what surrounds them: canvases inside are renewed too
    bool parts = true;   ///< which ones there are, or their order
    std::shared_ptr<CanvasChanges> outer;  ///< of the canvas around this one

    bool HavePartsChanged() const { return parts || (outer && outer->HavePartsChanged()); }
    bool HavePlacesChanged() const { return places || (outer && outer->HavePlacesChanged()); }
};

/// A component that a canvas has to know about. Whoever overrides OnEnable() or OnDisable() calls these, too.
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

    /// An inactive part changes nothing: its canvas looks again when it becomes active.
    void ChangeLook() {
        if (shownBy && IsActive()) shownBy->look = true, ++canvases->changeCount;
    }
    void ChangePlaces() {
        if (shownBy && IsActive()) shownBy->places = true, ++canvases->changeCount;
    }
    void ChangeParts();  ///< on the canvas that shows it and on the one that it is on now

private:
    friend class Canvas;
    Canvases* canvases = nullptr;  ///< of its application, from the first time that it is enabled
    std::shared_ptr<CanvasChanges> shownBy;
    Role role;
};

}  // namespace platform
