#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/animation/Motion.h"
#include "platform/core/Math.h"
#include "platform/core/TypeOf.h"
#include "platform/render/Mesh.h"

namespace platform {

/// How far each vertex moves and its normal turns when a mesh takes on another form entirely.
struct BlendShape {
    std::vector<Vector3> positions, normals;
};

/// What a model file holds: a tree of named parts, each turning about its own origin, with its mesh. Shared
/// and never changed; ModelView puts one into the scene. In our space and colours, whatever the file's.
struct Model {
    static constexpr uint32_t None = ~0u;
    static void Describe(TypeBuilder<Model>&) {}

    struct Part {
        std::string name;
        uint32_t above = None;  ///< the part that it belongs to, earlier in the list
        Vector3 position;       ///< within that
        Quaternion rotation;
        std::shared_ptr<const Mesh> mesh;     ///< none for a place such as "seat_fl", and for bones
        std::shared_ptr<const Mesh> farMesh;  ///< the same seen from afar; empty when there is nothing to see
        std::vector<BlendShape> blendShapes;  ///< of the mesh, for BlendShapes
    };
    std::vector<Part> parts;
    std::vector<uint32_t> bones;                             ///< parts that skinned meshes follow
    std::vector<std::shared_ptr<const Material>> materials;  ///< the same for all its meshes
    std::shared_ptr<MotionSet> motions;                      ///< none without any

    /// From a binary glTF file. None for one that is damaged or holds what we have no use for.
    static std::shared_ptr<Model> Decode(std::span<const std::byte> file);
    /// Takes over the meshes of a simpler version for parts of the same names.
    void AddFarVersion(const Model& simpler);

    const Part* Find(std::string_view name) const;
    struct Place {
        Vector3 position;
        Quaternion rotation;
    };
    Place AtRest(std::string_view part) const;  ///< within the model
};

}  // namespace platform
