#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/core/Math.h"
#include "platform/pictures/Picture.h"

namespace platform {

struct CanvasVertex {
    Vector2 position;  ///< in pixels from the lower left corner of the screen
    Vector2 texture;   ///< share of the picture, y from its top row down
    Color color;
};

/// Where something can be seen, in pixels: in the area, and in the round shape when its corners have a
/// radius.
struct CanvasClip {
    Rect area;
    Rect round;
    float radius = 0;
    friend bool operator==(const CanvasClip&, const CanvasClip&) = default;
};

/// Triangles that share a picture and a clip.
struct CanvasBatch {
    std::shared_ptr<Picture> picture;  ///< none: plain colour
    CanvasClip clip;
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;
};

/// What canvases look like, back to front: all that the window needs to know of them.
struct DrawList {
    std::vector<CanvasVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<CanvasBatch> batches;
    uint64_t version = 0;  ///< another one whenever Canvases::Draw() has changed the content

    void Clear() { vertices.clear(), indices.clear(), batches.clear(); }
    /// Corners in order around the quad. Joins the last batch when picture and clip are the same.
    void AddQuad(const std::shared_ptr<Picture>& picture, const CanvasClip& clip,
                 const CanvasVertex (&corners)[4]);
    void Add(const DrawList& other);  ///< on top
};

}  // namespace platform
