#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"

namespace platform {

enum class Shape { Box, Plane, Sphere };
void DescribeType(TypeBuilder<Shape>& type);

struct MeshVertex {
    Vector3 position, normal;
};

/// A surface of triangles, each clockwise as seen from its front. Shared and never changed: whoever draws it
/// keeps a copy of its own.
struct Mesh {
    std::vector<MeshVertex> vertices;
    std::vector<uint32_t> indices;

    /// One metre wide, around the origin. The plane lies flat and faces up.
    static const std::shared_ptr<const Mesh>& Of(Shape shape);
};

}  // namespace platform
