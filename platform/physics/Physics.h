#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "platform/core/Reachable.h"
#include "platform/physics/Body.h"
#include "platform/scene/Layers.h"
#include "platform/scene/World.h"

namespace platform {

struct RayHit {
    Collider* collider = nullptr;
    Vector3 point, normal;
    float distance = 0;
};

enum class Zones { Skip, Count };
enum class Movers { Skip, Count, Only };  ///< bodies and walkers

/// All bodies and colliders, and questions about what is where. A step depends on earlier steps only, never
/// on how many frames were shown between them.
///
/// Questions meet everything where its object is, and count by the layers of the colliders' objects.
/// What lies around their starting point is not hit by rays. Several results come in the order in which the
/// colliders were created.
class Physics : public Reachable<Physics>, public Simulation {
public:
    Physics();
    ~Physics();

    std::optional<RayHit> Cast(const Ray& ray, LayerMask layers = Layers::All, Zones zones = Zones::Skip);
    std::vector<RayHit> CastAll(const Ray& ray, LayerMask layers = Layers::All, Zones zones = Zones::Skip);
    /// A ball that flies along the ray; the point is where it touches, the distance how far its centre gets.
    /// With `counts` it flies through all others.
    std::optional<RayHit> CastBall(const Ray& ray, float radius, LayerMask layers = Layers::All,
                                   Movers movers = Movers::Count,
                                   const std::function<bool(const Collider&)>& counts = {});
    std::vector<Collider*> Within(const Vector3& center, float radius, LayerMask layers = Layers::All,
                                  Zones zones = Zones::Skip);
    std::vector<Collider*> WithinBox(const Vector3& center, const Vector3& size, const Quaternion& rotation,
                                     LayerMask layers = Layers::All, Zones zones = Zones::Skip);

    void Ignore(Collider& a, Collider& b, bool ignore = true);  ///< for as long as both exist
    void SetLayersTouch(int a, int b, bool touch);              ///< all do at first
    bool DoLayersTouch(int a, int b) const;

    void BeginSteps() override;
    void Step() override;
    void EndSteps(float share) override;

private:
    friend class Collider;
    friend class Body;
    friend class Wheel;
    friend class Walker;
    friend class Ragdoll;
    friend struct PhysicsWorld;

    std::unique_ptr<struct PhysicsWorld> inside;
};

}  // namespace platform
