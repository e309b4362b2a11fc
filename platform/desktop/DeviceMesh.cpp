#include "platform/desktop/DeviceMesh.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>
#include <string_view>

namespace platform {
namespace {

float Linear(float shown) { return std::pow(std::max(shown, 0.0f), 2.2f); }

template <class T>
void Fill(GLenum role, GraphicsName& buffer, const std::vector<T>& data) {
    if (!buffer) buffer = GraphicsName(GraphicsName::Kind::Buffer);
    glBindBuffer(role, buffer);
    glBufferData(role, static_cast<GLsizeiptr>(data.size() * sizeof(T)), data.data(), GL_STATIC_DRAW);
}

// In place of ripples:
constexpr float Window = -1;  // of rooms in which a lamp may be on: see Sky
constexpr float Ground = -2;  // that feet and weather have worn

bool IsGround(std::string_view name) {
    constexpr std::string_view Names[] = {"asphalt", "alley",  "pavement", "pavement_2", "yard",
                                          "yard_2",  "paving", "paving_2", "concrete",   "gravel",
                                          "dirt",    "grass",  "sand",     "quay",       "court"};
    return std::ranges::find(Names, name) != std::end(Names);
}

void SetNumbers(GLuint place, GLint count, GLenum kind, size_t stride, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribIPointer(place, count, kind, static_cast<GLsizei>(stride),
                           reinterpret_cast<const void*>(offset));
}

}  // namespace

PaintedMaterial::PaintedMaterial(const Color& color, bool isSeeThrough)
    : red(Linear(color.red)),
      green(Linear(color.green)),
      blue(Linear(color.blue)),
      opacity(isSeeThrough ? color.alpha : 1),
      isSeeThrough(isSeeThrough ? 1.0f : 0.0f) {}

PaintedMaterial::PaintedMaterial(const Material& material)
    : PaintedMaterial(material.color, material.isSeeThrough) {
    gloss = material.gloss;
    glow = material.glow;
    ripples = material.name == "window" ? Window : IsGround(material.name) ? Ground : material.ripples;
    drift = material.drift;
}

void DeviceMesh::Take(const Mesh& mesh) {
    if (version == mesh.version) return;
    version = mesh.version;
    all = static_cast<int>(mesh.indices.size());
    solid = static_cast<int>(std::min(mesh.solidIndices, mesh.indices.size()));
    hasSkin = !mesh.skin.empty() && mesh.skin.size() == mesh.vertices.size();
    materials.clear();
    for (auto& material : mesh.materials) materials.emplace_back(*material);
    Upload(mesh);
}

void DeviceMesh::Upload(const Mesh& mesh) {
    if (!layout) layout = GraphicsName(GraphicsName::Kind::VertexArray);
    glBindVertexArray(layout);
    Fill(GL_ARRAY_BUFFER, vertices, mesh.vertices);
    PlaceFloats(0, 3, sizeof(MeshVertex), offsetof(MeshVertex, position));
    PlaceFloats(1, 3, sizeof(MeshVertex), offsetof(MeshVertex, normal));
    PlaceFloats(2, 1, sizeof(MeshVertex), offsetof(MeshVertex, shade));
    SetNumbers(3, 2, GL_UNSIGNED_SHORT, sizeof(MeshVertex), offsetof(MeshVertex, material));  // see Model.cpp
    if (hasSkin) {
        Fill(GL_ARRAY_BUFFER, skin, mesh.skin);
        SetNumbers(8, 4, GL_UNSIGNED_BYTE, sizeof(BoneWeights), offsetof(BoneWeights, bones));
        PlaceFloats(9, 4, sizeof(BoneWeights), offsetof(BoneWeights, weights));
    }
    Fill(GL_ELEMENT_ARRAY_BUFFER, indices, mesh.indices);
}

void DeviceMesh::Bind() const { glBindVertexArray(layout); }

}  // namespace platform
