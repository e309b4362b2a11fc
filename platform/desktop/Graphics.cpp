#include "platform/desktop/Graphics.h"

#include <epoxy/gl.h>
#include <stdexcept>
#include <string>

namespace platform {
namespace {

void CompileStep(unsigned program, GLenum kind, const char* text) {
    auto step = glCreateShader(kind);
    glShaderSource(step, 1, &text, nullptr);
    glCompileShader(step);
    glAttachShader(program, step);
    glDeleteShader(step);  // only marks the shader: OpenGL deletes it together with the program

    GLint isCompiled = 0;
    glGetShaderiv(step, GL_COMPILE_STATUS, &isCompiled);
    if (isCompiled) return;
    char reason[1024] = "";
    glGetShaderInfoLog(step, sizeof reason, nullptr, reason);
    throw std::runtime_error(std::string("The graphics driver refused a shader: ") + reason);
}

}  // namespace

GraphicsObject::GraphicsObject(Kind kind) : kind(kind) {
    switch (kind) {
        case Kind::Buffer:
            glGenBuffers(1, &name);
            break;
        case Kind::VertexArray:
            glGenVertexArrays(1, &name);
            break;
        case Kind::Texture:
            glGenTextures(1, &name);
            break;
        case Kind::Framebuffer:
            glGenFramebuffers(1, &name);
            break;
        case Kind::Renderbuffer:
            glGenRenderbuffers(1, &name);
            break;
    }
}

GraphicsObject::~GraphicsObject() {
    if (name == 0) return;
    switch (kind) {
        case Kind::Buffer:
            glDeleteBuffers(1, &name);
            break;
        case Kind::VertexArray:
            glDeleteVertexArrays(1, &name);
            break;
        case Kind::Texture:
            glDeleteTextures(1, &name);
            break;
        case Kind::Framebuffer:
            glDeleteFramebuffers(1, &name);
            break;
        case Kind::Renderbuffer:
            glDeleteRenderbuffers(1, &name);
            break;
    }
}

void SetFloatAttribute(unsigned parameter, int count, size_t stride, size_t offset) {
    glEnableVertexAttribArray(parameter);
    glVertexAttribPointer(parameter, count, GL_FLOAT, GL_FALSE, static_cast<GLsizei>(stride),
                          reinterpret_cast<const void*>(offset));
}

Shader::Shader(const char* vertexStep, const char* pixelStep) : program(glCreateProgram()) {
    try {
        CompileStep(program, GL_VERTEX_SHADER, vertexStep);
        CompileStep(program, GL_FRAGMENT_SHADER, pixelStep);
        glLinkProgram(program);
        GLint isLinked = 0;
        glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
        if (!isLinked) throw std::runtime_error("The graphics driver could not link a shader.");
    } catch (...) {
        glDeleteProgram(program);
        throw;
    }
}

Shader::~Shader() { glDeleteProgram(program); }

void Shader::Use() const { glUseProgram(program); }

int Shader::Find(const char* parameter) const { return glGetUniformLocation(program, parameter); }

}  // namespace platform
