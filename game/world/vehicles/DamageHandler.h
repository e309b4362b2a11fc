#pragma once

#include <deque>
#include <string>
#include <vector>

#include "game/base/Namespaces.h"
#include "game/world/vehicles/Dent.h"
#include "platform/physics/TouchListener.h"

namespace platform {
class Body;
class MeshView;
}  // namespace platform

namespace Game {

/// Dents all meshes of a vehicle, a few in each frame, and counts how damaged it is.
class DamageHandler : public Component, public TouchListener {
public:
    struct VehicleCollision {
        Hit collision;
        float decelerationMagnitude = 0;  ///< speed of the impact in m/s, times 100
        std::deque<WeakRef<MeshView>> deformationQueue;
        std::vector<Dent> dents;    ///< at most one for each point of the collision
        std::vector<Bounds> rigid;  ///< see Dent
    };
    static void Describe(TypeBuilder<DamageHandler>& type);

    std::vector<std::string> collisionIgnoreTags{"Wheel"};
    float collisionTimeout = 0.8f;  ///< seconds of real time for which further collisions are ignored
    float damageIntensity = 1;
    float decelerationThreshold = 200;
    std::vector<std::string> deformationIgnoreTags{"Wheel"};
    float deformationRadius = 0.4f;  ///< metres: the largest depth and radius of a dent
    float deformationRandomness = 0.01f;
    float deformationStrength = 0.5f;
    int32_t deformationVerticesPerFrame = 8000;
    bool meshDeform = true;
    bool visualOnly = false;  ///< dents the meshes, but leaves `Damage` as it is

    Hit lastCollision;
    double lastCollisionTime = -1;
    std::deque<VehicleCollision> _collisionEvents;
    std::vector<WeakRef<MeshView>> _deformableMeshFilters;
    std::vector<std::shared_ptr<const Mesh>> _originalMeshes;
    WeakRef<Body> _rigidbody;
    float Damage = 0;  ///< 0 to 1

    void Repair();
    void HandleCollision(const Hit& collision);
    bool Enqueue(const Hit& collision, float accelerationMagnitude);
    void MeshDeform(const VehicleCollision& collisionEvent, MeshView& deformableMeshFilter);

    void OnCreate() override;
    void OnFrame() override;
    void OnHit(const Hit& hit) override { HandleCollision(hit); }

private:
    bool IsCrash(const Hit& collision) const;
    static Vector3 MiddleOfTouch(const Hit& collision);
    VehicleCollision PlanDents(const Hit& collision, float accelerationMagnitude) const;
    std::vector<Bounds> FindRigid(const Matrix4& toVehicle) const;

    std::vector<Dent> dents;  ///< all dents since the last repair
};

}  // namespace Game
