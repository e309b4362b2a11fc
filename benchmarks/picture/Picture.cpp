// Measures how long it takes to draw a frame, in the quality that is chosen for this machine. It is compared
// with PlainPainter, which draws every mesh in a plain colour, without light. The aim is to be faster than
// PlainPainter for streets, and to take at most twice its time for people with animated bones.

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>
#include <functional>
#include <unordered_map>

#include "platform/app/App.h"
#include "platform/desktop/Graphics.h"
#include "platform/desktop/Window.h"
#include "platform/render/Camera.h"
#include "platform/render/Light.h"
#include "platform/render/Scenery.h"
#include "platform/render/SkinnedView.h"
#include "platform/render/Sky.h"

namespace platform {
namespace {

/// A sunny scene, drawn with 1280 by 720 pixels. The camera looks along the z axis.
struct Place {
    Place() : app(Setup()), window(app, "Benchmark", Window::Place::Offscreen) {
        Add({0, 2, 0})->Add<Camera>();
        auto sun = Add({});
        sun->SetLocalEuler({50, 30, 0});
        sun->Add<Light>();
        sun->Add<Sky>();
    }
    static AppSetup Setup() {
        AppSetup setup({});
        setup.time = std::make_unique<ManualTime>();
        setup.device = {};
        return setup;
    }
    static SceneObject* Add(const Vector3& position) {
        auto object = World::Current().Create("Thing");
        object->SetPosition(position);
        return object;
    }
    static void AddMesh(Shape shape, const Vector3& position, const Vector3& size, const Color& color) {
        auto object = Add(position);
        object->SetLocalScale(size);
        auto view = object->Add<MeshView>();
        view->shape = shape;
        view->color = color;
    }

    App app;
    Window window;
};

/// Adds blocks and trees. The camera sees a fifth of them.
void FillStreets() {
    for (int x = -10; x <= 10; ++x) {
        for (int z = -10; z <= 10; ++z) {
            Vector3 corner{static_cast<float>(x) * 40 + 20, 0, static_cast<float>(z) * 40 + 20};
            Place::AddMesh(Shape::Box, corner + Vector3{0, 8, 0}, {24, 16, 24}, {0.9f, 0.6f, 0.4f, 1});
            Place::AddMesh(Shape::Sphere, corner + Vector3{15, 4, 15}, {4, 4, 4}, {0.3f, 0.6f, 0.3f, 1});
        }
    }
}

/// Adds 200 people with 19 bones each, and about as many triangles as the people of the city have.
void FillSquare() {
    constexpr size_t Bones = 19;
    auto mesh = std::make_shared<Mesh>(*Mesh::Of(Shape::Sphere));
    mesh->toBones.resize(Bones);
    for (auto& vertex : mesh->vertices) {
        auto height = std::clamp(vertex.position.y + 0.5f, 0.0f, 0.999f) * (Bones - 1);
        auto bone = static_cast<uint8_t>(height);
        auto share = height - std::floor(height);
        mesh->skin.push_back({{bone, static_cast<uint8_t>(bone + 1)}, {1 - share, share}});
    }
    for (int i = 0; i < 200; ++i) {
        auto figure = Place::Add({static_cast<float>(i % 20) - 10, 1, 6 + static_cast<float>(i / 20) * 2});
        auto view = figure->Add<SkinnedView>();
        view->mesh = mesh;
        for (size_t bone = 0; bone < Bones; ++bone)
            view->bones.push_back(World::Current().Create("Bone", figure));
        for (auto& bone : view->bones) bone->SetLocalPosition({});
    }
}

void Paint(benchmark::State& state, const std::function<void()>& fill) {
    Place place;
    fill();
    for (auto _ : state) {
        place.window.Draw();
        glFinish();
    }
}

/// The simplest possible renderer, for comparison: draws every mesh, even outside the camera's view, in a
/// plain colour.
class PlainPainter {
public:
    void Paint(const Scenery& scenery) {
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        glEnable(GL_DEPTH_TEST);
        glEnable(GL_CULL_FACE);
        glFrontFace(GL_CW);
        shader.Use();
        auto toScreen = scenery.CurrentCamera()->FromWorld(16.0f / 9);
        for (auto view : scenery.Meshes()) {
            auto& mesh = *view->Shown();
            auto& copy = copies[&mesh];
            if (!copy.layout) Upload(mesh, copy);
            glBindVertexArray(copy.layout);
            auto pose = toScreen * view->Owner().ToWorld();
            glUniformMatrix4fv(shader.Find("pose"), 1, GL_FALSE, pose.m.data());
            glUniform3f(shader.Find("color"), view->color.red, view->color.green, view->color.blue);
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(mesh.indices.size()), GL_UNSIGNED_INT, nullptr);
        }
    }

private:
    struct Copy {
        GraphicsObject layout, vertices, indices;
    };
    static void Upload(const Mesh& mesh, Copy& copy) {
        copy.layout = GraphicsObject(GraphicsObject::Kind::VertexArray);
        copy.vertices = GraphicsObject(GraphicsObject::Kind::Buffer);
        copy.indices = GraphicsObject(GraphicsObject::Kind::Buffer);
        glBindVertexArray(copy.layout);
        glBindBuffer(GL_ARRAY_BUFFER, copy.vertices);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.vertices.size() * sizeof(MeshVertex)),
                     mesh.vertices.data(), GL_STATIC_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, copy.indices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.indices.size() * sizeof(uint32_t)),
                     mesh.indices.data(), GL_STATIC_DRAW);
        glEnableVertexAttribArray(0);
        glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(MeshVertex), nullptr);
    }

    Shader shader{R"(#version 330 core
layout(location = 0) in vec3 position;
uniform mat4 pose;
void main() { gl_Position = pose * vec4(position, 1); })",
                  R"(#version 330 core
uniform vec3 color;
out vec4 result;
void main() { result = vec4(color, 1); })"};
    std::unordered_map<const Mesh*, Copy> copies;
};

void PaintPlainly(benchmark::State& state, const std::function<void()>& fill) {
    Place place;
    place.window.Draw();  // binds the window's framebuffer, so that PlainPainter draws to it
    fill();
    PlainPainter painter;
    for (auto _ : state) {
        painter.Paint(Scenery::Current());
        glFinish();
    }
}

BENCHMARK_CAPTURE(Paint, streets, FillStreets)->Name("Paint 882 meshes/ours")->UseRealTime();
BENCHMARK_CAPTURE(PaintPlainly, streets, FillStreets)->Name("Paint 882 meshes/plain colours")->UseRealTime();
BENCHMARK_CAPTURE(Paint, square, FillSquare)->Name("Paint 200 figures/ours")->UseRealTime();
BENCHMARK_CAPTURE(PaintPlainly, square, FillSquare)
    ->Name("Paint 200 figures/stiff, plain colours")
    ->UseRealTime();

}  // namespace
}  // namespace platform
