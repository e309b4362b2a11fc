#include "platform/desktop/CanvasPainter.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>

namespace platform {
namespace {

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

constexpr auto PixelStep = R"(#version 330 core
in vec2 inPicture;
in vec4 tint;
uniform sampler2D picture;
out vec4 result;

void main() { result = texture(picture, inPicture) * tint; }
)";

GraphicsName MakeTexture() {
    GraphicsName texture(GraphicsName::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    return texture;
}

void SetPart(GLuint part, GLint numbers, size_t offset) {
    glEnableVertexAttribArray(part);
    glVertexAttribPointer(part, numbers, GL_FLOAT, GL_FALSE, sizeof(CanvasVertex),
                          reinterpret_cast<const void*>(offset));
}

/// False when nothing of it is on the screen.
bool ClipTo(const Rect& clip) {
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
      layout(GraphicsName::Kind::VertexArray),
      vertices(GraphicsName::Kind::Buffer),
      indices(GraphicsName::Kind::Buffer),
      white(MakeTexture()) {
    constexpr uint8_t Pixel[] = {255, 255, 255, 255};
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, Pixel);

    glBindVertexArray(layout);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
    SetPart(0, 2, offsetof(CanvasVertex, position));
    SetPart(1, 2, offsetof(CanvasVertex, texture));
    SetPart(2, 4, offsetof(CanvasVertex, color));
}

unsigned CanvasPainter::TextureOf(const std::shared_ptr<Picture>& picture) {
    if (!picture) return white;
    auto& copy = copies.Of(picture);
    if (copy.version != picture->Version()) Upload(*picture, copy);
    return copy.texture;
}

void CanvasPainter::Upload(const Picture& picture, Copy& copy) {
    // Colours are multiplied by their alpha first, or what is see-through would bleed into the edges.
    auto pixels = picture.Pixels();
    scratch.resize(pixels.size());
    for (size_t i = 0; i < pixels.size(); i += 4) {
        auto alpha = pixels[i + 3];
        for (size_t part = 0; part < 3; ++part) {
            scratch[i + part] = static_cast<uint8_t>((pixels[i + part] * alpha + 127) / 255);
        }
        scratch[i + 3] = alpha;
    }

    auto isNew = !copy.texture;
    if (isNew) copy.texture = MakeTexture();
    copy.version = picture.Version();
    glBindTexture(GL_TEXTURE_2D, copy.texture);
    if (isNew) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, picture.Width(), picture.Height(), 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, scratch.data());
    } else {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, picture.Width(), picture.Height(), GL_RGBA, GL_UNSIGNED_BYTE,
                        scratch.data());
    }
}

void CanvasPainter::Upload(const DrawList& list) {
    painted = list.version;
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.vertices.size() * sizeof(CanvasVertex)),
                 list.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(list.indices.size() * sizeof(uint32_t)),
                 list.indices.data(), GL_STREAM_DRAW);
}

void CanvasPainter::Paint(const DrawList& list, int width, int height) {
    copies.LetGo();
    if (list.batches.empty()) return;

    shader.Use();
    glUniform2f(shader.Find("screenSize"), static_cast<float>(width), static_cast<float>(height));
    glBindVertexArray(layout);
    if (painted != list.version) Upload(list);

    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    for (auto& batch : list.batches) {
        if (!ClipTo(batch.clip)) continue;
        glBindTexture(GL_TEXTURE_2D, TextureOf(batch.picture));
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.indexCount), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(batch.firstIndex * sizeof(uint32_t)));
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
}

}  // namespace platform
