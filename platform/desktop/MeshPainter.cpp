#include "platform/desktop/MeshPainter.h"

#include <epoxy/gl.h>

#include "platform/render/Camera.h"
#include "platform/render/Light.h"
#include "platform/render/MeshView.h"
#include "platform/render/Scenery.h"
#include "platform/scene/SceneObject.h"

namespace platform {
namespace {

constexpr auto VertexStep = R"(#version 330 core
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
uniform mat4 toWorld;
uniform mat4 toScreen;  // from the world
out vec3 place;
out vec3 facing;

void main() {
    // Right for stretched and mirrored objects, too.
    vec3 x = toWorld[0].xyz, y = toWorld[1].xyz, z = toWorld[2].xyz;
    facing = mat3(cross(y, z), cross(z, x), cross(x, y)) * normal * sign(dot(x, cross(y, z)));
    vec4 inWorld = toWorld * vec4(position, 1);
    place = inWorld.xyz;
    gl_Position = toScreen * inWorld;
}
)";

constexpr auto PixelStep = R"(#version 330 core
in vec3 place;
in vec3 facing;
uniform vec3 color;
uniform vec3 eye;
uniform vec3 toLight;
uniform vec3 lightColor;
uniform vec3 ambientColor;
out vec4 result;

// Light adds up in linear values; colours are given, and shown, as the eye steps through them.
vec3 Linear(vec3 shown) { return pow(shown, vec3(2.2)); }
vec3 Shown(vec3 linear) { return pow(linear, vec3(1 / 2.2)); }

void main() {
    vec3 normal = normalize(facing);
    float direct = max(dot(normal, toLight), 0);
    float fromAbove = 0.75 + 0.25 * normal.y;
    vec3 halfway = normalize(toLight + normalize(eye - place));
    float gloss = 0.12 * pow(max(dot(normal, halfway), 0), 40) * step(0.001, direct);
    vec3 light = Linear(lightColor) * direct + Linear(ambientColor) * fromAbove;
    result = vec4(Shown(Linear(color) * light + Linear(lightColor) * gloss), 1);
}
)";

void SetColor(const Shader& shader, const char* name, const Color& color) {
    glUniform3f(shader.Find(name), color.red, color.green, color.blue);
}

void SetVector(const Shader& shader, const char* name, const Vector3& vector) {
    glUniform3f(shader.Find(name), vector.x, vector.y, vector.z);
}

bool IsMirrored(const Matrix4& pose) {
    auto& m = pose.m;
    return Dot({m[0], m[1], m[2]}, Cross({m[4], m[5], m[6]}, {m[8], m[9], m[10]})) < 0;
}

}  // namespace

MeshPainter::MeshPainter() : shader(VertexStep, PixelStep) {}

const MeshPainter::Copy& MeshPainter::CopyOf(const std::shared_ptr<const Mesh>& mesh) {
    auto& copy = copies.Of(mesh);
    if (copy.layout) return copy;

    copy.layout = GraphicsName(GraphicsName::Kind::VertexArray);
    copy.vertices = GraphicsName(GraphicsName::Kind::Buffer);
    copy.indices = GraphicsName(GraphicsName::Kind::Buffer);
    copy.count = static_cast<int>(mesh->indices.size());
    glBindVertexArray(copy.layout);
    glBindBuffer(GL_ARRAY_BUFFER, copy.vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh->vertices.size() * sizeof(MeshVertex)),
                 mesh->vertices.data(), GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, copy.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh->indices.size() * sizeof(uint32_t)),
                 mesh->indices.data(), GL_STATIC_DRAW);
    for (GLuint part = 0; part < 2; ++part) {
        glEnableVertexAttribArray(part);
        glVertexAttribPointer(part, 3, GL_FLOAT, GL_FALSE, sizeof(MeshVertex),
                              reinterpret_cast<const void*>(part * sizeof(Vector3)));
    }
    return copy;
}

void MeshPainter::Paint(const Scenery& scenery, int width, int height) {
    auto camera = scenery.CurrentCamera();
    auto background = camera ? camera->background : Color{0, 0, 0, 1};
    glClearColor(background.red, background.green, background.blue, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    copies.LetGo();
    if (!camera || scenery.Meshes().empty()) return;

    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    shader.Use();
    auto toScreen = camera->FromWorld(static_cast<float>(width) / static_cast<float>(height));
    glUniformMatrix4fv(shader.Find("toScreen"), 1, GL_FALSE, toScreen.m.data());
    SetVector(shader, "eye", camera->Owner().Position());

    auto light = scenery.CurrentLight();
    SetVector(shader, "toLight", light ? light->Owner().Rotation() * Vector3{0, 0, -1} : Vector3{0, 1, 0});
    SetColor(shader, "lightColor", light ? light->color : Color{0, 0, 0, 1});
    SetColor(shader, "ambientColor", light ? light->ambient : Color{1, 1, 1, 1});

    auto toWorld = shader.Find("toWorld"), color = shader.Find("color");
    for (auto view : scenery.Meshes()) {
        auto& copy = CopyOf(view->Shown());
        auto& pose = view->Owner().ToWorld();
        glFrontFace(IsMirrored(pose) ? GL_CCW : GL_CW);
        glUniformMatrix4fv(toWorld, 1, GL_FALSE, pose.m.data());
        glUniform3f(color, view->color.red, view->color.green, view->color.blue);
        glBindVertexArray(copy.layout);
        glDrawElements(GL_TRIANGLES, copy.count, GL_UNSIGNED_INT, nullptr);
    }
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
}

}  // namespace platform
