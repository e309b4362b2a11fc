#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/render/SkinnedView.h"

namespace Game {

/// Scatters copies of an object evenly over the surface of a skinned mesh.
class SkinnedSurfaceScatter : public Component {
public:
    static void Describe(TypeBuilder<SkinnedSurfaceScatter>& type);

    Ref<SkinnedView> skinned;   ///< if null, the SkinnedView on the same object
    Ref<SceneObject> original;  ///< the object to copy
    int32_t count = 50;
    float surfaceOffset = 0;  ///< metres between the surface and the copies
    bool alignToNormal = true;

    void ScatterNow();
    void BuildTriangleCdf(const Mesh& mesh);
    void SamplePointOnMesh(const Mesh& mesh, Vector3& localPos, Vector3& localNormal) const;

    void OnCreate() override;

private:
    void Bake();  ///< stores the mesh in its current pose, in local coordinates

    Mesh _baked;
    std::vector<float> _cdf;  ///< share of the surface up to and including each triangle
};

}  // namespace Game
