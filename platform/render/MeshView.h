#pragma once

#include <string_view>

#include "platform/render/Mesh.h"
#include "platform/scene/Component.h"

namespace platform {

class Scenery;

/// Shows a mesh at its object's pose.
class MeshView : public Component {
public:
    static void Describe(TypeBuilder<MeshView>& type);

    Shape shape = Shape::Box;
    Color color;                                       ///< of all that has no material
    std::shared_ptr<const Mesh> mesh;                  ///< in place of the shape
    std::vector<std::shared_ptr<Material>> materials;  ///< worn in place of the mesh's of the same number

    const std::shared_ptr<const Mesh>& Shown() const { return mesh ? mesh : Mesh::Of(shape); }

    /// For a change that only this view shows: copies what it shares with others first. None without one of
    /// this name.
    Material* OwnMaterial(std::string_view name);

    void OnEnable() override;
    void OnDisable() override;

private:
    Scenery* scenery = nullptr;  ///< that it is part of
    size_t place = 0;            ///< among its meshes
};

}  // namespace platform
