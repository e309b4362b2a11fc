#pragma once

#include <cstdint>
#include <vector>

#include "platform/canvas/DrawList.h"
#include "platform/core/Math.h"
#include "platform/core/Reachable.h"

namespace platform {

class Canvas;
class EventSystem;
class Graphic;

/// What all canvases of the application show together. Canvases and event systems enter as they are enabled
/// and leave as they are disabled.
class Canvases : public Reachable<Canvases> {
public:
    /// Brings the list up to what is on the screen now, the highest order last. When nothing has changed
    /// since, it and its version stay as they are.
    void Draw(DrawList& list);
    /// What a touch of the screen, in pixels, reaches first; none where nothing feels it.
    Graphic* TouchedAt(Vector2 pixel);
    /// Another number whenever the answer of TouchedAt() may be another one.
    uint64_t ChangeCount() const { return changeCount; }

private:
    friend class Canvas;
    friend class CanvasPart;
    friend class EventSystem;

    void Update();  ///< all but the pictures

    std::vector<Canvas*> enabled;
    std::vector<Canvas*> shown;  ///< those with a picture of their own, back to front
    std::vector<EventSystem*> eventSystems;
    bool isStale = true;  ///< which ones are shown, or their order
    uint64_t version = 1;
    uint64_t changeCount = 0;
};

}  // namespace platform
