#pragma once

#include <array>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/render/Mesh.h"

namespace Game {

/// Inland water in which people can wade: lakes in the ground's meshes, and things with water, such as pools.
class Lakes {
public:
    /// Adds the lakes of a ground mesh that lies at `at`. Gives the mesh for its collider: a copy whose lakes
    /// are half a metre deep, or `ground` itself if it has none.
    std::shared_ptr<const Mesh> Dig(const std::shared_ptr<const Mesh>& ground, const Vector3& at);
    /// Adds the water of a thing, for example of a pool or a fountain.
    void Add(const Mesh& water, const Vector3& at, const Quaternion& rotation, const Vector3& scale);

    /// Height of the water's surface at `place`; empty if there is no water.
    std::optional<float> LevelAt(const Vector3& place) const;

private:
    struct Lake {
        std::vector<std::array<Vector3, 3>> surface;
        static constexpr auto Far = std::numeric_limits<float>::max();
        Vector2 lower{Far, Far}, upper{-Far, -Far};  ///< corners of the rectangle around the lake, as x and z
        void Add(const std::array<Vector3, 3>& triangle);
    };
    std::vector<Lake> lakes;
};

}  // namespace Game
