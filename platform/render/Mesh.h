#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "platform/render/Bounds.h"
#include "platform/render/Material.h"

namespace platform {

enum class Shape { Box, Plane, Sphere };
void DescribeType(TypeBuilder<Shape>& type);

struct MeshVertex {
    Vector3 position, normal;
    float shade = 1;        ///< ambient occlusion: 1 under the open sky, 0 where no ambient light arrives
    uint16_t material = 0;  ///< index in Mesh::materials
    uint16_t sway = 0;      ///< how far the wind moves the vertex, in millimetres
};

/// Indices and weights of up to four bones that move a vertex. The greatest weight comes first; they add up
/// to 1.
struct BoneWeights {
    std::array<uint8_t, 4> bones{};
    std::array<float, 4> weights{1, 0, 0, 0};
};

/// A surface of triangles, whose corners are clockwise as seen from the front. Many views share one mesh. To
/// deform the mesh of one view only, see MeshView::OwnMesh().
struct Mesh {
    std::vector<MeshVertex> vertices;
    std::vector<uint32_t> indices;     ///< three for each triangle; transparent triangles come last
    size_t solidIndices = ~size_t(0);  ///< number of indices before the transparent triangles; by default all
    /// A MeshView can replace these materials by its own. If neither has any, the view's colour is used.
    std::vector<std::shared_ptr<const Material>> materials;
    std::vector<BoneWeights> skin;  ///< one entry for each vertex; empty if no bones move the mesh
    std::vector<Matrix4> toBones;  ///< for each bone, the transform from the mesh at rest to the bone's space

    uint32_t version = 1;  ///< increase it after each change, or the change won't show

    const Bounds& Around() const;  ///< bounds of the mesh at rest; recalculated when `version` has changed
    /// Recalculates all normals. Edges look smooth where triangles share vertices.
    void SmoothNormals();

    /// A shared mesh, one metre wide, with its centre at the origin. The plane is horizontal and faces up.
    static const std::shared_ptr<const Mesh>& Of(Shape shape);

private:
    mutable Bounds around;
    mutable uint32_t aroundVersion = 0;
};

}  // namespace platform
