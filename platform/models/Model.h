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

/// Another form of a mesh (morph target): what is added to the position and normal of each vertex at full
/// weight.
struct BlendShape {
    std::vector<Vector3> positions, normals;
};

/// The content of a model file: a tree of named parts with their meshes, each turning about its own origin. A
/// model is shared and doesn't change once it is loaded; ModelView shows it in the scene. Coordinates and
/// colours are already converted from those of the file.
struct Model {
    static constexpr uint32_t None = ~0u;
    static void Describe(TypeBuilder<Model>&) {}

    struct Part {
        std::string name;
        uint32_t above = None;  ///< index of the parent, which comes earlier in `parts`; None for a root
        Vector3 position;       ///< relative to the parent; so is the rotation
        Quaternion rotation;
        std::shared_ptr<const Mesh> mesh;  ///< null for bones, and for parts that only mark a place
        /// The simpler mesh for large distances. Null if the model has no far version, a mesh without
        /// triangles if the far version lacks this part.
        std::shared_ptr<const Mesh> farMesh;
        std::vector<BlendShape> blendShapes;  ///< of `mesh`; the component BlendShapes applies them
    };
    std::vector<Part> parts;
    std::vector<uint32_t> bones;  ///< indices of the parts that skinned meshes follow
    std::vector<std::shared_ptr<const Material>> materials;  ///< vertices refer to them by index
    std::shared_ptr<MotionSet> motions;                      ///< null if the file has no animations

    /// Reads a binary glTF file. Logs an error and returns null if the file is damaged or has something that
    /// we don't support, such as lines or a second skeleton.
    static std::shared_ptr<Model> Decode(std::span<const std::byte> file);
    /// Sets the `farMesh` of each part to the mesh of the part with the same name in a simpler model.
    void AddFarVersion(const Model& simpler);

    const Part* Find(std::string_view name) const;  ///< null if there is no such part
    struct Place {
        Vector3 position;
        Quaternion rotation;
    };
    /// Pose of a part when the model isn't animated, relative to the model's origin.
    Place AtRest(std::string_view part) const;
};

}  // namespace platform
