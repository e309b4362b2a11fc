#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/Layers.h"

namespace platform {
class MeshView;
}

namespace Game {

/// Dents the listed meshes where something hits them, and smooths them out again on repair.
class VehicleMeshesDeformation : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<VehicleMeshesDeformation>& type);

    bool UseMeshesDeformation = false;  ///< if false, the component does nothing
    std::vector<Ref<MeshView>> meshFilters;
    /// Each collider gets the dented shape of the mesh with the same index in `meshFilters`. May be empty.
    std::vector<Ref<Collider>> colliders;
    float impactDamage = 1;
    /// Metres: the radius of a dent, and how far a vertex can move from its original position.
    float deformationRadius = 0.5f, maxDeformation = 0.5f;
    float minVelocity = 2;         ///< m/s; slower impacts leave no dent
    float delayTimeDeform = 0.1f;  ///< seconds after a dent in which further impacts leave none
    float minVertsDistanceToRestore = 0.002f;
    float vertsRestoreSpeed = 2;
    LayerMask collideLayers = Layers::All;

    std::vector<std::vector<Vector3>> originalVertices;
    double nextTimeDeform = 0;  ///< game time in seconds; earlier impacts leave no dent
    bool isRepairing = false, isRepaired = false;

    void Repair();
    void DeformationMesh(MeshView& mesh, const SceneObject& localTransform, const Vector3& contactPoint,
                         const Vector3& contactVelocity, size_t i);
    void RestoreMesh();

    void OnStart() override;
    void OnFrame() override;
    void OnHit(const Hit& hit) override;

private:
    void MeshChanged(MeshView& view, size_t i);
};

}  // namespace Game
