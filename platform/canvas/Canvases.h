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

/// The list of the application's enabled canvases and event systems, which add and remove themselves. It
/// draws all canvases together and finds what a touch hits.
class Canvases : public Reachable<Canvases> {
public:
    /// Fills the list with the triangles of all canvases, back to front. If nothing has changed since the
    /// last call, the list and its version stay as they are.
    void Draw(DrawList& list);
    /// The topmost graphic that feels touches and covers this pixel of the screen. Null if there is none.
    Graphic* TouchedAt(Vector2 pixel);
    /// Increases whenever TouchedAt() may return something else than before.
    uint64_t ChangeCount() const { return changeCount; }

private:
    friend class Canvas;
    friend class CanvasPart;
    friend class EventSystem;

    /// Updates the order and the sizes of the canvases, and which graphics they contain. The triangles stay
    /// as they are until Draw().
    void Update();

    std::vector<Canvas*> enabled;
    std::vector<Canvas*> shown;  ///< visible canvases with their own triangles, back to front
    std::vector<EventSystem*> eventSystems;
    bool isStale = true;   ///< `shown` has to be found again
    uint64_t version = 1;  ///< version of the list that Draw() fills
    uint64_t changeCount = 0;
};

}  // namespace platform
