#pragma once

#include <span>

#include "game/base/Namespaces.h"
#include "platform/render/Mesh.h"

namespace Game {

/// A dent in a vehicle's bodywork. Its middle is pushed in by `depth`. The dent gets shallower towards its
/// edge, which is `radius` away from the middle. All coordinates are in the vehicle's space, in metres.
///
/// `rigid` stands for things that keep their shape, for example wheels. Near them the dent gets shallower, so
/// that the bodywork never touches them.
struct Dent {
    /// A mesh of the vehicle, and the transform from the mesh's space to the vehicle's.
    struct Part {
        const Mesh& mesh;
        Matrix4 toVehicle;
    };

    Vector3 middle, inwards;
    float depth = 0, radius = 0;
    /// Distances from the middle vary at random by up to this share. Above 0, gaps can open where two
    /// materials meet.
    float randomness = 0;

    /// Moves the middle onto the bodywork, to the point that something coming from outside hits first. Points
    /// beside rigid things are left out, because the dent would hardly be visible there.
    void MoveToSurface(std::span<const Part> parts, std::span<const Bounds> rigid);

    /// How far the dent has pushed in a place of the undented bodywork, measured along `direction`.
    float DepthAt(const Vector3& place, const Vector3& direction) const;

    /// Dents a mesh of the vehicle. Adds vertices where it has too few for that.
    void Apply(Mesh& mesh, const Matrix4& toVehicle, std::span<const Bounds> rigid) const;
};

}  // namespace Game
