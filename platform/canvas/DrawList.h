#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/core/Math.h"
#include "platform/pictures/Picture.h"

namespace platform {

struct CanvasVertex {
    Vector2 position;  ///< in pixels from the lower left corner of the screen
    Vector2 texture;   ///< place in the picture as a share of its size, y from the top row down
    Color color;
};

/// Only what lies inside `area` is drawn. If `radius` is above 0, it must also lie inside `round`, a
/// rectangle whose corners are rounded with this radius. All values are in pixels of the screen.
struct CanvasClip {
    Rect area;
    Rect round;
    float radius = 0;
    friend bool operator==(const CanvasClip&, const CanvasClip&) = default;
};

/// Triangles that share a picture and a clip.
struct CanvasBatch {
    std::shared_ptr<Picture> picture;  ///< null: plain colour
    CanvasClip clip;
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;
};

/// The triangles of one or more canvases, back to front. The window draws the list of Canvases::Draw().
struct DrawList {
    std::vector<CanvasVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<CanvasBatch> batches;
    uint64_t version = 0;  ///< changes whenever Canvases::Draw() has changed the content

    void Clear() { vertices.clear(), indices.clear(), batches.clear(); }
    /// `corners` are in order around the quad. Extends the last batch if it has the same picture and clip.
    void AddQuad(const std::shared_ptr<Picture>& picture, const CanvasClip& clip,
                 const CanvasVertex (&corners)[4]);
    void Add(const DrawList& other);  ///< adds the triangles of `other` on top
};

}  // namespace platform
