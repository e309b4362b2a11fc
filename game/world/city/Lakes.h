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

/// Water that one can wade in: part of the ground's meshes, or of a thing, like a pool.
class Lakes {
public:
    /// What one stands on: the ground, with its lakes as deep as the sea is at the quays. The mesh itself
    /// when it has none.
    std::shared_ptr<const Mesh> Dig(const std::shared_ptr<const Mesh>& ground, const Vector3& at);
    void Add(const Mesh& water, const Vector3& at, const Quaternion& rotation, const Vector3& scale);

    std::optional<float> LevelAt(const Vector3& place) const;  ///< height of the surface above or below it

private:
    struct Lake {
        std::vector<std::array<Vector3, 3>> surface;
        static constexpr auto Far = std::numeric_limits<float>::max();
        Vector2 lower{Far, Far}, upper{-Far, -Far};  ///< x and z of what holds it all
        void Add(const std::array<Vector3, 3>& triangle);
    };
    std::vector<Lake> lakes;
};

}  // namespace Game
