#pragma once

#include <vector>

#include "platform/core/Ref.h"
#include "platform/render/MeshView.h"

namespace platform {

/// Shows a skinned mesh, for example a person. The bones are objects of the scene: moving them moves the
/// mesh.
class SkinnedView : public MeshView {
public:
    static void Describe(TypeBuilder<SkinnedView>& type);

    std::vector<Ref<SceneObject>> bones;  ///< in the same order as Mesh::toBones

    Bounds Around() const override;  ///< in the world; moves with the first bone, not with the object
};

}  // namespace platform
