/*
 * Collects quads as indexed triangles, in batches that keep the drawing order, and joins finished
 * lists into one.
 */
#include "platform/canvas/DrawList.h"

namespace platform {

void DrawList::AddQuad(const std::shared_ptr<Picture>& picture, const CanvasClip& clip,
                       const CanvasVertex (&corners)[4]) {
    // Only the last batch can grow: adding to an earlier one would draw the quad below what came
    // in between.
    if (batches.empty() || batches.back().picture != picture || !(batches.back().clip == clip)) {
        batches.push_back({picture, clip, static_cast<uint32_t>(indices.size()), 0});
    }
    auto first = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), std::begin(corners), std::end(corners));
    // Two triangles share the diagonal from corner 0 to 2. With 4 vertices before, the indices are
    // 4, 5, 6 and 4, 6, 7.
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    batches.back().indexCount += 6;
}

void DrawList::Add(const DrawList& other) {
    auto firstVertex = static_cast<uint32_t>(vertices.size());
    auto firstIndex = static_cast<uint32_t>(indices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    indices.reserve(indices.size() + other.indices.size());
    // Indices count from the start of their own list, so they are shifted: after 4 vertices, 0
    // becomes 4. The batches below are shifted by the number of indices.
    for (auto index : other.indices) indices.push_back(firstVertex + index);
    for (auto& batch : other.batches) {
        batches.push_back(batch);
        batches.back().firstIndex += firstIndex;
    }
}

}  // namespace platform
