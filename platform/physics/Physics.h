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

/// Whether a query ignores zones (Skip) or also finds them (Count).
enum class Zones { Skip, Count };
/// Whether a query ignores movable things, that is, bodies and walkers (Skip), also finds them (Count), or
/// finds nothing else (Only).
enum class Movers { Skip, Count, Only };

/// The simulation of all bodies and colliders. It also answers queries, for example ray casts. The result of
/// a step depends only on the steps before, never on the frame rate.
///
/// Queries see every object at its present pose, even if it was moved after the last step. They find only
/// colliders of objects in the given layers. Rays don't hit colliders that contain the start of the ray.
/// Lists of results are sorted by the creation of the colliders, not by distance.
class Physics : public Reachable<Physics>, public Simulation {
public:
    Physics();
    ~Physics();

    std::optional<RayHit> Cast(const Ray& ray, LayerMask layers = Layers::All, Zones zones = Zones::Skip);
    std::vector<RayHit> CastAll(const Ray& ray, LayerMask layers = Layers::All, Zones zones = Zones::Skip);
    /// Moves a ball along the ray until it hits something. The hit's point is where they touch, its distance
    /// is how far the ball's centre gets. If `counts` is given, the ball flies through colliders for which it
    /// returns false.
    std::optional<RayHit> CastBall(const Ray& ray, float radius, LayerMask layers = Layers::All,
                                   Movers movers = Movers::Count,
                                   const std::function<bool(const Collider&)>& counts = {});
    std::vector<Collider*> Within(const Vector3& center, float radius, LayerMask layers = Layers::All,
                                  Zones zones = Zones::Skip);
    std::vector<Collider*> WithinBox(const Vector3& center, const Vector3& size, const Quaternion& rotation,
                                     LayerMask layers = Layers::All, Zones zones = Zones::Skip);

    /// Lets two colliders pass through each other, or collide again. This holds until one of the two is
    /// destroyed.
    void Ignore(Collider& a, Collider& b, bool ignore = true);
    /// Sets whether objects in layer `a` collide with those in layer `b`. By default, all layers collide.
    void SetLayersTouch(int a, int b, bool touch);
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
