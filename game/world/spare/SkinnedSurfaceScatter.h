#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/render/SkinnedView.h"

namespace Game {

/// Strews copies of an object over a figure, as evenly as its surface is large.
class SkinnedSurfaceScatter : public Component {
public:
    static void Describe(TypeBuilder<SkinnedSurfaceScatter>& type);

    Ref<SkinnedView> skinned;   ///< none: the one beside it
    Ref<SceneObject> original;  ///< that is copied
    int32_t count = 50;
    float surfaceOffset = 0;  ///< metres
    bool alignToNormal = true;

    void ScatterNow();
    void BuildTriangleCdf(const Mesh& mesh);
    void SamplePointOnMesh(const Mesh& mesh, Vector3& localPos, Vector3& localNormal) const;

    void OnCreate() override;

private:
    void Bake();  ///< as the figure stands now, in the space of its object

    Mesh _baked;
    std::vector<float> _cdf;  ///< share of the surface up to each triangle
};

}  // namespace Game
