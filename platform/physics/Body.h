#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/physics/Collider.h"

namespace platform {

class Wheel;

/// What a push gives: newtons for the length of a step, newton seconds, or metres per second whatever the
/// mass.
enum class PushKind { Force, Impulse, Speed };

/// Moves as one piece with all colliders below it. Setting its object's pose puts it there and wakes it.
/// Switched off or made kinematic it forgets its speed.
class Body : public Component, private PoseWatcher {
public:
    Body();
    ~Body() override;
    static void Describe(TypeBuilder<Body>& type);

    float drag = 0, turnDrag = 0.05f;  ///< share of the speed lost per second
    bool hasWeight = true;
    bool isSmooth = true;  ///< shown between its last two steps; without it, where the last one put it
    bool isFast = false;   ///< shots: looks along its way, so that no wall is missed

    float Mass() const { return mass; }
    void SetMass(float kilograms);
    bool IsKinematic() const { return isKinematic; }  ///< moved by its object only, immovable to others
    void SetKinematic(bool value);
    void SetUpright(bool value);  ///< others don't turn it
    bool IsGuided() const { return isGuided; }
    /// Somebody keeps it on the ground and out of walls: it passes through meshes that stand still, which are
    /// costly to touch, and meets all the rest.
    void SetGuided(bool value);
    Vector3 MassCenter() const;  ///< in its object's space, in metres; at first the middle of its colliders
    void SetMassCenter(const Vector3& value);

    Vector3 Velocity() const;  ///< m/s
    void SetVelocity(const Vector3& value);
    Vector3 Turning() const;  ///< radians per second about each axis
    void SetTurning(const Vector3& value);
    Vector3 VelocityBefore() const;  ///< at the beginning of the last step: before what it met there

    void Push(const Vector3& by, PushKind kind, std::optional<Vector3> at = {});  ///< at its mass centre
    void Twist(const Vector3& by, PushKind kind);  ///< torque, or the like of the above
    /// Away from a point, with a change of speed that fades to nothing at the radius. The lift moves the
    /// point down, so that more of it goes upward.
    void PushAway(const Vector3& from, float radius, float speed, float lift);

    bool IsAsleep() const;
    void Sleep();
    void Wake();

    const std::vector<Collider*>& Colliders() const { return colliders; }  ///< active ones, without zones
    const std::vector<Wheel*>& Wheels() const { return wheels; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Collider;
    friend class Physics;
    friend struct PhysicsWorld;
    friend class Touches;
    friend class Wheel;
    friend class Ragdoll;
    template <class T>
    friend class Notes;
    struct Parts;

    Parts* Live() const;  ///< as Bullet knows it, up to date; none while it is not active
    void Stale();         ///< to be built anew
    void Build();
    void Follow();                         ///< its object, when somebody else moved that
    bool TakePose();                       ///< false when nobody did
    void Shift(const Collider& collider);  ///< one that moved within the body
    void BeginStep();
    void EndStep();
    void Show(float share);  ///< its object on the way between the last two steps
    void OnPoseChange() override;

    float mass = 1;
    bool isKinematic = false, isUpright = false, isGuided = false;
    std::optional<Vector3> massCenter;
    Vector3 velocity, turning;  ///< while Bullet doesn't know it

    Physics* physics = nullptr;  ///< while it is active
    std::unique_ptr<Parts> parts;
    std::vector<Collider*> colliders, zones;
    std::vector<Wheel*> wheels;
    uint32_t place = 0;       ///< among the bodies
    uint32_t movingAt = ~0u;  ///< among the moving ones
    uint32_t notedAt = ~0u;   ///< among the moved ones
    int family = 0;           ///< bodies of one ragdoll pass through each other
    bool isStale = false;
    TouchListeners listeners;
};

}  // namespace platform
