#pragma once

#include <vector>

#include "platform/core/Ref.h"
#include "platform/render/MeshView.h"

namespace platform {

/// Shows a mesh that follows bones, each an object of the scene: whoever moves those moves the surface.
class SkinnedView : public MeshView {
public:
    static void Describe(TypeBuilder<SkinnedView>& type);

    std::vector<Ref<SceneObject>> bones;  ///< in the order of the mesh's toBones

    Bounds Around() const override;  ///< follows the first bone
};

}  // namespace platform
