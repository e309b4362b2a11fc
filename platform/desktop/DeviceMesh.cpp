/*
 * Converts a Mesh into buffers on the graphics card and its materials into the numbers that
 * shaders read. Take() compares versions, updates the counts, `hasSkin` and the materials, and
 * then calls Upload(), which depends on `hasSkin`. The vertex array `layout` records the buffers
 * and attributes, so Bind() is enough before drawing.
 */
#include "platform/desktop/DeviceMesh.h"

#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>

namespace platform {
namespace {

// Negative input is raised to 0, because a negative base with a fractional exponent gives NaN. For
// example, 0.5 becomes about 0.22.
float Linear(float shown) { return std::pow(std::max(shown, 0.0f), 2.2f); }

// Creates the buffer on first use and replaces its contents later. The buffer stays bound, and the
// attribute calls that follow in Upload() depend on that.
template <class T>
void Fill(GLenum role, GraphicsObject& buffer, const std::vector<T>& data) {
    if (!buffer) buffer = GraphicsObject(GraphicsObject::Kind::Buffer);
    glBindBuffer(role, buffer);
    glBufferData(role, static_cast<GLsizeiptr>(data.size() * sizeof(T)), data.data(), GL_STATIC_DRAW);
}

/// Combines the material's ripples and finish in one number for the shaders: -1 for a window, -2 for ground,
/// otherwise the strength of the ripples, which is above 0 only for water.
float RipplesOrFinish(const Material& material) {
    switch (material.finish) {
        case Material::Finish::Window:
            return -1;
        case Material::Finish::Ground:
            return -2;
        default:
            return material.ripples;
    }
}

// Keeps whole numbers as integers, whereas glVertexAttribPointer would turn them into floats. The
// shader inputs at these places must therefore be integers.
void SetNumbers(GLuint place, GLint count, GLenum kind, size_t stride, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribIPointer(place, count, kind, static_cast<GLsizei>(stride),
                           reinterpret_cast<const void*>(offset));
}

}  // namespace

// Alpha counts only for see-through materials; others get opacity 1. Opacity isn't made linear as
// the colours are.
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
    ripples = RipplesOrFinish(material);
    drift = material.drift;
}

void DeviceMesh::Take(const Mesh& mesh) {
    // A mesh that changes without a new version keeps its old copy here.
    if (version == mesh.version) return;
    version = mesh.version;
    all = static_cast<int>(mesh.indices.size());
    // Limited to the number of indices, so that drawing the solid part can't read past the buffer.
    solid = static_cast<int>(std::min(mesh.solidIndices, mesh.indices.size()));
    // The skin needs exactly one entry per vertex, as both are read with the same index; otherwise
    // the mesh counts as having none.
    hasSkin = !mesh.skin.empty() && mesh.skin.size() == mesh.vertices.size();
    materials.clear();
    for (auto& material : mesh.materials) materials.emplace_back(*material);
    Upload(mesh);
}

void DeviceMesh::Upload(const Mesh& mesh) {
    if (!layout) layout = GraphicsObject(GraphicsObject::Kind::VertexArray);
    glBindVertexArray(layout);
    Fill(GL_ARRAY_BUFFER, vertices, mesh.vertices);
    SetFloatAttribute(0, 3, sizeof(MeshVertex), offsetof(MeshVertex, position));
    SetFloatAttribute(1, 3, sizeof(MeshVertex), offsetof(MeshVertex, normal));
    SetFloatAttribute(2, 1, sizeof(MeshVertex), offsetof(MeshVertex, shade));
    SetNumbers(3, 1, GL_UNSIGNED_SHORT, sizeof(MeshVertex), offsetof(MeshVertex, material));
    SetNumbers(10, 1, GL_UNSIGNED_SHORT, sizeof(MeshVertex), offsetof(MeshVertex, sway));
    // The skin has its own buffer. Attributes 8 and 9 read from it, while those set before keep
    // reading from `vertices`.
    if (hasSkin) {
        Fill(GL_ARRAY_BUFFER, skin, mesh.skin);
        SetNumbers(8, 4, GL_UNSIGNED_BYTE, sizeof(BoneWeights), offsetof(BoneWeights, bones));
        SetFloatAttribute(9, 4, sizeof(BoneWeights), offsetof(BoneWeights, weights));
    }
    Fill(GL_ELEMENT_ARRAY_BUFFER, indices, mesh.indices);
}

void DeviceMesh::Bind() const { glBindVertexArray(layout); }

}  // namespace platform
