#pragma once

// For the sources of this folder: everything that knows Bullet.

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

/// Where an object is, apart from its scale.
struct Pose {
    static Pose Of(const SceneObject& object) { return {object.Position(), object.Rotation()}; }
    Vector3 position;
    Quaternion rotation;
};

constexpr float WalkersSkin = 0.02f;  ///< metres that walkers keep from what they meet

/// What a thing in Bullet's world stands for, as its user index; its user pointer leads there.
enum class Owned { ByCollider, ByBody, ByWalker };

struct Body::Parts {
    explicit Parts(const btRigidBody::btRigidBodyConstructionInfo& info) : solid(info) {}

    btRigidBody solid;                          ///< its frame is the mass centre's
    std::unique_ptr<btCompoundShape> compound;  ///< none for a single collider around the mass centre
    btVector3 center;                           ///< the mass centre in the object's space
    Pose last, now;                             ///< of the object after the last two steps
    Pose shown;                                 ///< as physics left it
    btVector3 before{0, 0, 0};                  ///< speed at the beginning of the last step

    btTransform CenterPose() const {
        btTransform pose(ToBullet(now.rotation), ToBullet(now.position));
        pose.setOrigin(pose * center);
        return pose;
    }
};

/// Components that something happened to since it was last asked for, each once. They may leave at any time.
template <class T>
class Notes {
public:
    void Add(T& component) {
        if (component.notedAt != ~0u) return;
        component.notedAt = static_cast<uint32_t>(noted.size());
        noted.push_back(&component);
    }
    void Remove(T& component) {
        if (component.notedAt >= noted.size() || noted[component.notedAt] != &component) return;
        noted[component.notedAt] = nullptr;
        component.notedAt = ~0u;
    }
    bool IsEmpty() const { return noted.empty(); }
    template <class Call>
    void TakeEach(Call call) {
        for (size_t i = 0; i < noted.size(); ++i) {
            auto component = noted[i];
            if (!component) continue;
            component->notedAt = ~0u;
            call(*component);
        }
        noted.clear();
    }

private:
    std::vector<T*> noted;
};

/// Everything of Physics that its header hides.
struct PhysicsWorld {
    PhysicsWorld();
    ~PhysicsWorld();

    /// Which things can meet at all, whatever their layers; asked when their surroundings first overlap.
    struct Filter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override;
    };
    struct Dispatcher : btCollisionDispatcher {
        using btCollisionDispatcher::btCollisionDispatcher;
        bool needsCollision(const btCollisionObject* a, const btCollisionObject* b) override;
    };

    static Collider* ColliderOf(const btCollisionObject& thing, int part);
    static uint32_t NumberOf(const Collider& collider) { return collider.number; }
    static uint64_t PairOf(const Collider& a, const Collider& b);
    static bool IsAsleep(const Collider& collider);
    static bool MayTouch(const Collider& a, const Collider& b);  ///< by their layers, and not ignored
    static bool MayShapesTouch(const btCollisionShape* a, const btCollisionShape* b);

    void Settle(Zones zones);  ///< takes over what others have moved or changed
    void Add(btCollisionObject& thing);
    void Remove(btCollisionObject& thing);
    void WakeAround(const btCollisionObject& thing);  ///< whoever may lie on it
    /// A thing without speed of its own was moved: it takes part in the next step, then rests again.
    void Stir(btCollisionObject& thing);
    void Rouse(btCollisionObject& thing);  ///< what it touches is to be looked at again
    void ForgetPair(const btCollisionObject& a, const btCollisionObject& b);  ///< its contacts

    btDefaultCollisionConfiguration settings;
    Dispatcher dispatcher{&settings};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    btDiscreteDynamicsWorld bullet{&dispatcher, &broadphase, &solver, &settings};
    Filter filter;

    std::vector<Body*> bodies;  ///< in the order in which they became active, with gaps
    size_t gaps = 0;
    std::vector<Body*> moving;  ///< in the last step, in the same order, with gaps
    std::vector<Walker*> walkers;
    std::vector<Wheel*> wheels;
    std::vector<Ragdoll*> fallen;
    Notes<Collider> movedColliders, movedZones;
    Notes<Body> movedBodies;
    std::vector<btCollisionObject*> stirred;
    Touches touches;

    std::array<LayerMask, 32> layersTouched;
    std::unordered_set<uint64_t> ignored;  ///< pairs of colliders' numbers, the lower one first
    uint32_t lives = 0;                    ///< how often a collider became active
    int families = 0;
    float share = 0;         ///< that the last frame showed of the way between two steps
    bool isShowing = false;  ///< the poses that change are given by physics
};

/// A thing that flies through the world without turning, up to what it meets first.
struct Sweep : btCollisionWorld::ClosestConvexResultCallback {
    /// Of a walker: meets only what that can touch, and nothing that belongs to it.
    Sweep(const btVector3& from, const btVector3& to, LayerMask layers, const Collider* walker = nullptr);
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
