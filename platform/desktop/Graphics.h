#pragma once

#include <cstddef>
#include <utility>

#include "platform/core/Math.h"

namespace platform {

/// Owns an OpenGL object, such as a buffer or a texture, and deletes it in the destructor. The OpenGL context
/// must still exist then.
class GraphicsObject {
public:
    enum class Kind { Buffer, VertexArray, Texture, Framebuffer, Renderbuffer };

    GraphicsObject() = default;
    explicit GraphicsObject(Kind kind);
    GraphicsObject(GraphicsObject&& other) noexcept : kind(other.kind), name(std::exchange(other.name, 0)) {}
    GraphicsObject& operator=(GraphicsObject&& other) noexcept {
        std::swap(kind, other.kind);
        std::swap(name, other.name);
        return *this;
    }
    ~GraphicsObject();
    operator unsigned() const { return name; }  ///< the name for OpenGL functions; 0 for no object

private:
    Kind kind = Kind::Buffer;
    unsigned name = 0;
};

/// Defines a vertex attribute of the bound vertex array: `count` floats per vertex in the bound buffer.
/// `stride` and `offset` are in bytes.
void SetFloatAttribute(unsigned parameter, int count, size_t stride, size_t offset);

/// An OpenGL program, made of a vertex shader and a fragment shader.
class Shader {
public:
    /// Compiles GLSL code. Throws std::runtime_error if the driver refuses it.
    Shader(const char* vertexStep, const char* pixelStep);
    ~Shader();
    Shader(const Shader&) = delete;
    Shader& operator=(const Shader&) = delete;

    void Use() const;
    int Find(const char* parameter) const;  ///< the location of a uniform; -1 if there is none

private:
    unsigned program = 0;
};

}  // namespace platform
