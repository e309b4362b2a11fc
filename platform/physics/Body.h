#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "platform/physics/Collider.h"

namespace platform {

class Wheel;

/// The unit of a push. Force: newtons that act for one step. Impulse: newton seconds. Speed: metres per
/// second, whatever the mass.
enum class PushKind { Force, Impulse, Speed };

/// A rigid body. The colliders on its object and below belong to it and move with it as one piece. Setting
/// the pose of its object moves the body there and wakes it. When the body is disabled or made kinematic, it
/// loses its velocity.
class Body : public Component, private PoseWatcher {
public:
    Body();
    ~Body() override;
    static void Describe(TypeBuilder<Body>& type);

    float drag = 0, turnDrag = 0.05f;  ///< shares of the speed and of the rotation lost per second
    bool hasWeight = true;
    /// Shows interpolated poses between two steps. Otherwise the object stays where the last step put it
    /// until the next step.
    bool isSmooth = true;
    /// For projectiles: continuous collision detection, so that it never flies through a wall.
    bool isFast = false;

    float Mass() const { return mass; }
    void SetMass(float kilograms);
    /// A kinematic body moves only when its object's pose is set, not by forces or collisions.
    bool IsKinematic() const { return isKinematic; }
    void SetKinematic(bool value);
    void SetUpright(bool value);  ///< when set, forces and collisions don't turn the body
    bool IsGuided() const { return isGuided; }
    /// For a body that other code keeps on the ground and out of walls, as Navigator does. It passes through
    /// static mesh colliders, because contacts with meshes are costly. It collides with everything else.
    void SetGuided(bool value);
    /// The mass centre in metres, in the space of the body's object without its scale. By default it is the
    /// middle of the colliders.
    Vector3 MassCenter() const;
    void SetMassCenter(const Vector3& value);

    Vector3 Velocity() const;  ///< m/s
    void SetVelocity(const Vector3& value);
    Vector3 Turning() const;  ///< radians per second about each axis of the world
    void SetTurning(const Vector3& value);
    Vector3 VelocityBefore() const;  ///< velocity at the beginning of the last step, before its collisions

    /// Pushes the body at its mass centre, or at the point `at` in the world. Inactive and kinematic bodies
    /// ignore pushes.
    void Push(const Vector3& by, PushKind kind, std::optional<Vector3> at = {});
    /// Turns the body, about each axis of the world. The units for Force, Impulse and Speed are
    /// Nm, Nms and radians per second.
    void Twist(const Vector3& by, PushKind kind);
    /// Pushes the body away from a point, as an explosion does. The change of speed is `speed` at the point,
    /// and falls to 0 at the radius. `lift` moves the point down by so many metres, so that the body flies
    /// higher.
    void PushAway(const Vector3& from, float radius, float speed, float lift);

    bool IsAsleep() const;
    void Sleep();
    void Wake();

    /// The active solid colliders of this body.
    const std::vector<Collider*>& Colliders() const { return colliders; }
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
    friend class ChangeList;
    struct Parts;

    Parts* Live() const;  ///< the Bullet body, rebuilt first if necessary; null while inactive
    void MarkStale();     ///< marks the Bullet body to be rebuilt before its next use
    void Build();
    void Follow();  ///< takes over the pose of its object if other code has changed it
    /// Reads the pose of its object; false if no other code has changed it.
    bool TakePose();
    void UpdateCollider(const Collider& collider);  ///< updates a collider that has moved within the body
    void BeginStep();
    void EndStep();
    /// Moves its object to a pose between the last two steps: 0 is the earlier one, 1 the later.
    void Show(float share);
    void OnPoseChange() override;

    float mass = 1;
    bool isKinematic = false, isUpright = false, isGuided = false;
    std::optional<Vector3> massCenter;
    Vector3 velocity, turning;  ///< used while there is no Bullet body

    Physics* physics = nullptr;  ///< null while inactive
    std::unique_ptr<Parts> parts;
    std::vector<Collider*> colliders, zones;
    std::vector<Wheel*> wheels;
    uint32_t index = 0;          ///< index in PhysicsWorld::bodies
    uint32_t movingAt = ~0u;     ///< index in PhysicsWorld::moving; ~0 if it isn't in that list
    uint32_t changeIndex = ~0u;  ///< index in PhysicsWorld::movedBodies; ~0 if it isn't in that list
    /// Bodies of the same ragdoll share a number and don't collide with each other; 0 for others.
    int family = 0;
    bool isStale = false;
    TouchListeners listeners;
};

}  // namespace platform
