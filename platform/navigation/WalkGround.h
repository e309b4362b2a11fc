#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "platform/core/Math.h"

namespace platform {

struct Mesh;
class World;

/// What a WalkMap is made from.
struct WalkGround {
    /// What stands in the way, as seen from above. Nobody walks on top of it.
    struct Block {
        std::array<Vector2, 4> corners;  ///< x and z, one after the other
        float lower, upper;
    };
    std::vector<Vector3> points;
    std::vector<int32_t> corners;  ///< of triangles, clockwise as seen from above
    std::vector<Block> blocks;
    float highestStep = 0.4f;  ///< metres that everybody gets up at once
    float halfWidth = 0.35f;   ///< of who walks there, or drives

    void AddMesh(const Mesh& mesh, const Matrix4& pose);
    /// The pose is the box's own, its size included.
    void AddBlock(const Matrix4& pose);
    /// To be walked on, when one gets up there: steps, ramps, floors.
    void AddBox(const Matrix4& pose);
    /// All colliders that stand still: boxes can be walked on, balls and capsules are in the way.
    void AddStanding(const World& world);
};

}  // namespace platform
