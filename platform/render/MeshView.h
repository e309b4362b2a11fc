#pragma once

#include "platform/render/Mesh.h"
#include "platform/scene/Component.h"

namespace platform {

class Scenery;

/// Shows a mesh at its object's pose, in one colour.
class MeshView : public Component {
public:
    static void Describe(TypeBuilder<MeshView>& type);

    Shape shape = Shape::Box;
    Color color;
    std::shared_ptr<const Mesh> mesh;  ///< in place of the shape

    const std::shared_ptr<const Mesh>& Shown() const { return mesh ? mesh : Mesh::Of(shape); }

    void OnEnable() override;
    void OnDisable() override;

private:
    Scenery* scenery = nullptr;  ///< that it is part of
    size_t place = 0;            ///< among its meshes
};

}  // namespace platform
