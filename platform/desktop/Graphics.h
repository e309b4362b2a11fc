#pragma once

#include <cstddef>
#include <utility>

#include "platform/core/Math.h"

namespace platform {

/// A name that the graphics driver gave out, given back at the end. The context must still be there.
class GraphicsName {
public:
    enum class Kind { Buffer, VertexArray, Texture, Framebuffer, Renderbuffer };

    GraphicsName() = default;
    explicit GraphicsName(Kind kind);
    GraphicsName(GraphicsName&& other) noexcept : kind(other.kind), name(std::exchange(other.name, 0)) {}
    GraphicsName& operator=(GraphicsName&& other) noexcept {
        std::swap(kind, other.kind);
        std::swap(name, other.name);
        return *this;
    }
    ~GraphicsName();
    operator unsigned() const { return name; }

private:
    Kind kind = Kind::Buffer;
    unsigned name = 0;
};

/// Tells the bound layout where each vertex of the bound buffer keeps some numbers.
void PlaceFloats(unsigned parameter, int count, size_t stride, size_t offset);

/// A program for the graphics card: one step per vertex, one per pixel.
class Shader {
public:
    /// Throws std::runtime_error with the driver's words.
    Shader(const char* vertexStep, const char* pixelStep);
    ~Shader();
    Shader(const Shader&) = delete;
    Shader& operator=(const Shader&) = delete;

    void Use() const;
    int Find(const char* parameter) const;

private:
    unsigned program = 0;
};

}  // namespace platform
