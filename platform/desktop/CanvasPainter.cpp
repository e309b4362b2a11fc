/*
 * Draws a DrawList with OpenGL: one vertex buffer and one index buffer hold the whole list, and
 * each batch draws a range of the indices with its own picture and clip. Paint() uploads the list
 * only when its version differs from the last one uploaded. The scissor test cuts each batch to a
 * rectangle, and the pixel shader then rounds the corners.
 */
#include "platform/desktop/CanvasPainter.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>

namespace platform {
namespace {

// Turns pixel positions into the range -1 to 1: at a width of 800, x = 200 becomes -0.5. Colours
// are multiplied by their alpha here, which the blend function in Paint() relies on.
constexpr auto VertexStep = R"(#version 330 core
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texture;
layout(location = 2) in vec4 color;
uniform vec2 screenSize;
out vec2 inPicture;
out vec4 tint;

void main() {
    inPicture = texture;
    tint = vec4(color.rgb * color.a, color.a);
    gl_Position = vec4(position / screenSize * 2 - 1, 0, 1);
}
)";

// `beyond` is the distance past the rounded edge, and coverage fades over one pixel around it.
// With a half width of 50 and a radius of 8, round.z is 42; a pixel 50 to the right of the middle
// has a distance of 8 - 8 = 0 and is half covered.
constexpr auto PixelStep = R"(#version 330 core
in vec2 inPicture;
in vec4 tint;
uniform sampler2D picture;
// A clip rectangle with round corners, in pixels. xy: its middle; zw: half its size, minus the radius.
uniform vec4 round;
uniform float radius;  // radius of the corners; 0 means that nothing is clipped
out vec4 result;

void main() {
    result = texture(picture, inPicture) * tint;
    if (radius > 0) {
        float beyond = length(max(abs(gl_FragCoord.xy - round.xy) - round.zw, 0)) - radius;
        result *= clamp(0.5 - beyond, 0, 1);
    }
}
)";

/// Limits drawing to the rectangle. Returns false if the rectangle is empty.
bool ClipTo(const Rect& clip) {
    // Rounds the edges, not the size, so that adjacent rectangles meet without a gap. From x =
    // 10.4 to 15.6 the result is 10 to 16, and a neighbour that starts at 15.6 also starts at 16.
    auto left = static_cast<int>(std::round(clip.x)), bottom = static_cast<int>(std::round(clip.y));
    auto width = static_cast<int>(std::round(clip.Right())) - left;
    auto height = static_cast<int>(std::round(clip.Top())) - bottom;
    if (width <= 0 || height <= 0) return false;
    glScissor(left, bottom, width, height);
    return true;
}

}  // namespace

CanvasPainter::CanvasPainter()
    : shader(VertexStep, PixelStep),
      layout(GraphicsObject::Kind::VertexArray),
      vertices(GraphicsObject::Kind::Buffer),
      indices(GraphicsObject::Kind::Buffer) {
    // The vertex array must be bound first, because it records the index buffer and the attributes
    // that are set next.
    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    SetFloatAttribute(0, 2, sizeof(CanvasVertex), offsetof(CanvasVertex, position));
    SetFloatAttribute(1, 2, sizeof(CanvasVertex), offsetof(CanvasVertex, texture));
    SetFloatAttribute(2, 4, sizeof(CanvasVertex), offsetof(CanvasVertex, color));
}

// Call it with `layout` bound: the index buffer is reached through that binding, while the vertex
// buffer has to be bound again.
void CanvasPainter::Upload(const DrawList& list) {
    painted = list.version;
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.vertices.size() * sizeof(CanvasVertex)),
                 list.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.indices.size() * sizeof(uint32_t)),
                 list.indices.data(), GL_STREAM_DRAW);
}

void CanvasPainter::Paint(const DrawList& list, PictureTextures& textures, int width, int height) {
    if (list.batches.empty()) return;

    shader.Use();
    glUniform2f(shader.Find("screenSize"), static_cast<float>(width), static_cast<float>(height));
    glBindVertexArray(layout);
    if (painted != list.version) Upload(list);

    auto roundPlace = shader.Find("round"), radiusPlace = shader.Find("radius");
    glEnable(GL_BLEND);
    // The source isn't multiplied by alpha again: white at alpha 0.5 arrives as 0.5 and is added
    // to half of the background.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    for (auto& batch : list.batches) {
        if (!ClipTo(batch.clip.area)) continue;
        auto& [area, round, radius] = batch.clip;
        auto middle = round.Center();
        glUniform4f(roundPlace, middle.x, middle.y, round.width / 2 - radius, round.height / 2 - radius);
        glUniform1f(radiusPlace, radius);
        glBindTexture(GL_TEXTURE_2D, textures.Of(batch.picture));
        // With a bound index buffer, the last argument is an offset in bytes: index 6 starts at
        // byte 24.
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.firstIndex * sizeof(uint32_t)));
    }
    // A scissor test left on would also limit later drawing and clearing to the last batch's
    // rectangle.
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
}

}  // namespace platform
