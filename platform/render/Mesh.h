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
    float shade = 1;        ///< how much light from the sky reaches it, worked out beforehand
    uint16_t material = 0;  ///< its number among the materials
    uint16_t sway = 0;      ///< how many millimetres the wind moves it
};

/// Up to four bones that a vertex follows, the strongest first; the weights add up to 1.
struct BoneWeights {
    std::array<uint8_t, 4> bones{};
    std::array<float, 4> weights{1, 0, 0, 0};
};

/// A surface of triangles, each clockwise as seen from its front. Shared; whoever draws it keeps a copy of
/// its own. See MeshView::OwnMesh() for one that changes.
struct Mesh {
    std::vector<MeshVertex> vertices;
    std::vector<uint32_t> indices;     ///< see-through triangles last
    size_t solidIndices = ~size_t(0);  ///< how many come before those; more than there are: all
    std::vector<std::shared_ptr<const Material>> materials;  ///< that it comes with; none: its view's colour
    std::vector<BoneWeights> skin;                           ///< one for each vertex; none for a stiff mesh
    std::vector<Matrix4> toBones;  ///< from the mesh at rest into the space of each bone

    uint32_t version = 1;  ///< count it up after a change

    const Bounds& Around() const;  ///< at rest; kept until it changes
    void SmoothNormals();          ///< works them out anew from the triangles, where these share vertices

    /// One metre wide, around the origin. The plane lies flat and faces up.
    static const std::shared_ptr<const Mesh>& Of(Shape shape);

private:
    mutable Bounds around;
    mutable uint32_t aroundVersion = 0;
};

}  // namespace platform
