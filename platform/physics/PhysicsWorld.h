#pragma once

// Internal header of platform/physics. Headers for other folders don't include Bullet.

#include <btBulletDynamicsCommon.h>
#include <unordered_set>

#include "platform/physics/Physics.h"
#include "platform/physics/Touches.h"

namespace platform {

class Ragdoll;
class Walker;
class Wheel;

inline btVector3 ToBullet(const Vector3& v) { return {v.x, v.y, v.z}; }
inline btQuaternion ToBullet(const Quaternion& q) { return {q.x, q.y, q.z, q.w}; }
inline Vector3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline Quaternion FromBullet(const btQuaternion& q) { return {q.x(), q.y(), q.z(), q.w()}; }
inline btTransform TransformOf(const SceneObject& object) {
    return btTransform(ToBullet(object.Rotation()), ToBullet(object.Position()));
}

/// Position and rotation of an object, without its scale.
struct Pose {
    static Pose Of(const SceneObject& object) { return {object.Position(), object.Rotation()}; }
    Vector3 position;
    Quaternion rotation;
};

constexpr float WalkersSkin = 0.02f;  ///< metres that walkers keep between themselves and obstacles

/// The kind of component to which a Bullet object belongs. It is stored in the Bullet object with
/// setUserIndex(). The component itself is stored with setUserPointer(): as a Body* for ByBody, otherwise as
/// a Collider*.
enum class Owned { ByCollider, ByBody, ByWalker };

/// The Bullet side of a Body. It exists while the body is active.
struct Body::Parts {
    explicit Parts(const btRigidBody::btRigidBodyConstructionInfo& info) : solid(info) {}

    btRigidBody solid;                          ///< its origin is the mass centre
    std::unique_ptr<btCompoundShape> compound;  ///< null while `solid` uses the shape of its only collider
    btVector3 center;                           ///< mass centre in the space of the body's object
    Pose last, now;                             ///< poses of the body's object after the last two steps
    /// Pose that physics last gave the object. If the object has another pose now, other code has moved it.
    Pose shown;
    /// The body's velocity in m/s at the beginning of the last step, before collisions changed it.
    btVector3 before{0, 0, 0};

    btTransform CenterPose() const {
        btTransform pose(ToBullet(now.rotation), ToBullet(now.position));
        pose.setOrigin(pose * center);
        return pose;
    }
};

/// A list of components to which something has happened since the last TakeEach(). Each is in it only once.
/// They can be removed at any time, even during TakeEach().
template <class T>
class ChangeList {
public:
    void Add(T& component) {
        if (component.changeIndex != ~0u) return;
        component.changeIndex = static_cast<uint32_t>(changed.size());
        changed.push_back(&component);
    }
    void Remove(T& component) {
        if (component.changeIndex >= changed.size() || changed[component.changeIndex] != &component) return;
        changed[component.changeIndex] = nullptr;
        component.changeIndex = ~0u;
    }
    bool IsEmpty() const { return changed.empty(); }
    template <class Call>
    void TakeEach(Call call) {
        for (size_t i = 0; i < changed.size(); ++i) {
            auto component = changed[i];
            if (!component) continue;
            component->changeIndex = ~0u;
            call(*component);
        }
        changed.clear();
    }

private:
    std::vector<T*> changed;
};

/// The implementation of Physics, hidden from other folders.
struct PhysicsWorld {
    PhysicsWorld();
    ~PhysicsWorld();

    /// Excludes pairs of Bullet objects that never need contacts, for example two static colliders or two
    /// limbs of a ragdoll. Bullet asks once, when their bounding boxes begin to overlap.
    struct Filter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
    };
    /// Decides in each step whether objects with overlapping bounding boxes collide. This depends on their
    /// layers, on Physics::Ignore() and on Body::SetGuided().
    struct Dispatcher : btCollisionDispatcher {
        using btCollisionDispatcher::btCollisionDispatcher;
        bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override;
    };

    /// The collider with the index `part` in a body's Bullet object. Objects that don't belong to a body have
    /// only one collider, so `part` has no effect. Null for a body without colliders.
    static Collider* ColliderOf(const btCollisionObject& thing, int part);
    static uint32_t NumberOf(const Collider& collider) { return collider.number; }
    static uint64_t PairOf(const Collider& a, const Collider& b);
    static bool IsAsleep(const Collider& collider);
    /// Returns false if the layers of these colliders don't collide, if Physics::Ignore() was called for
    /// them, or if one is a static mesh and the other belongs to a body with Body::SetGuided().
    static bool MayTouch(const Collider& a, const Collider& b);
    static bool MayShapesTouch(const btCollisionShape* a, const btCollisionShape* b);

    /// Applies what has changed since the last call: objects that other code has moved, and bodies to be
    /// rebuilt. With Zones::Skip, moved zones are left for a later call.
    void ApplyChanges(Zones zones);
    void Add(btCollisionObject& thing);
    void Remove(btCollisionObject& thing);
    void WakeAround(const btCollisionObject& thing);  ///< wakes bodies that may lie on it
    /// Activates a static or kinematic object for the next step, so that its contacts are updated. Then it
    /// sleeps again.
    void UpdateContactsOnce(btCollisionObject& thing);
    /// Makes the next step update the object's contacts, and wakes the object if it is dynamic.
    void UpdateContacts(btCollisionObject& thing);
    /// Removes the contacts between two Bullet objects.
    void ForgetPair(const btCollisionObject& a, const btCollisionObject& b);

    btDefaultCollisionConfiguration settings;
    Dispatcher dispatcher{&settings};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld bullet{&dispatcher, &broadphase, &solver, &settings};
    Filter filter;

    std::vector<Body*> bodies;  ///< in the order in which they became active; null for removed bodies
    size_t gaps = 0;            ///< number of nulls in `bodies`
    /// Bodies that were awake and not kinematic after the last step, in the order of `bodies`. Null for
    /// bodies removed since then.
    std::vector<Body*> moving;
    std::vector<Walker*> walkers;
    std::vector<Wheel*> wheels;
    std::vector<Ragdoll*> fallen;  ///< ragdolls whose limbs are moved by physics
    /// Colliders that ApplyChanges() still has to move to the new poses of their objects. Zones have their
    /// own list, because it can skip them.
    ChangeList<Collider> movedColliders, movedZones;
    ChangeList<Body> movedBodies;  ///< bodies that were moved by other code, or must be rebuilt
    std::vector<btCollisionObject*> activatedOnce;  ///< objects to be put to sleep after the next step
    Touches touches;

    std::array<LayerMask, 32> layersTouched;  ///< for each layer, the layers with which it collides
    std::unordered_set<uint64_t> ignored;     ///< pairs of collider numbers, see PairOf()
    uint32_t lastActivation = 0;              ///< the last number given out as Collider::activation
    int families = 0;  ///< the last number given to a ragdoll, whose bodies share it as Body::family
    /// Frames show poses interpolated between the last two steps: 0 is the earlier step, 1 the later.
    float stepShare = 0;
    /// Set while physics itself writes the poses of objects. OnPoseChange() uses it to recognize poses that
    /// other code has changed.
    bool isShowing = false;
};

/// Moves a convex shape along a line without turning it, and finds the first collider that it hits.
struct Sweep : btCollisionWorld::ClosestConvexResultCallback {
    /// If `walker` is given, the sweep ignores colliders with which this walker can't collide, and all
    /// colliders on the walker's object and its children.
    Sweep(const btVector3& from, const btVector3& to, LayerMask layers, const Collider* walker = nullptr);
    bool MayHit(const Collider& other) const;
    bool needsCollision(btBroadphaseProxy* proxy) const override;
    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool isWorldNormal) override;
    void Run(PhysicsWorld& world, const btConvexShape& shape);

    LayerMask layers;
    const Collider* walker;
    Movers movers = Movers::Count;
    const std::function<bool(const Collider&)>* counts = nullptr;
    Collider* collider = nullptr;
};

}  // namespace platform
