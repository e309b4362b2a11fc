#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "platform/core/Math.h"

namespace platform {

struct Mesh;
class World;

/// The geometry from which WalkMap::Bake() makes a map.
struct WalkGround {
    /// An upright obstacle between the heights `lower` and `upper`. Nobody can walk on top of it.
    struct Block {
        std::array<Vector2, 4> corners;  ///< x and z, in their order around the block
        float lower, upper;
    };
    std::vector<Vector3> points;
    /// Indexes of `points`, three for each triangle, clockwise as seen from above.
    std::vector<int32_t> corners;
    std::vector<Block> blocks;
    float highestStep = 0.4f;  ///< metres; people climb steps up to this height
    /// Half the width of a person, or of a vehicle if the map is for vehicles, in metres. The map keeps this
    /// distance from walls and blocks.
    float halfWidth = 0.35f;

    void AddMesh(const Mesh& mesh, const Matrix4& pose);
    /// Adds a box as a block. `pose` gives its place and size: it turns a cube with edges of 1 m into the
    /// box.
    void AddBlock(const Matrix4& pose);
    /// Adds a box on top of which people can walk if they get up there, for example a step, ramp or floor.
    /// For `pose` see AddBlock().
    void AddBox(const Matrix4& pose);
    /// Adds all active colliders that belong to no Body. People can walk on boxes and meshes. Balls and
    /// capsules are blocks.
    void AddStanding(const World& world);
};

}  // namespace platform
