#include "platform/physics/PhysicsWorld.h"

#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>
#include <algorithm>

#include "platform/physics/Walker.h"

namespace platform {
namespace {

Owned OwnerOf(const btCollisionObject& thing) { return static_cast<Owned>(thing.getUserIndex()); }

Body* BodyOf(const btCollisionObject& thing) {
    if (OwnerOf(thing) == Owned::ByBody) return static_cast<Body*>(thing.getUserPointer());
    return static_cast<Collider*>(thing.getUserPointer())->AttachedTo();
}

/// Whether `one` belongs to a guided body, and `other` is a mesh without a body. These pass through each
/// other, see Body::SetGuided().
bool IsGuidedThrough(const Collider& one, const Collider& other) {
    auto body = one.AttachedTo();
    return body && body->IsGuided() && other.form == Form::Mesh && !other.AttachedTo();
}

/// Whether forces and collisions can move the object.
bool IsPushed(const btCollisionObject& thing) { return !thing.isStaticOrKinematicObject(); }

}  // namespace

PhysicsWorld::PhysicsWorld() {
    layersTouched.fill(Layers::All);
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    bullet.setGravity({0, -9.81f, 0});
    bullet.setForceUpdateAllAabbs(false);
    // Bullet enlarges the bounding boxes of moving objects ahead of them, by this share of half their size.
    // So it needn't look for new neighbours in each step.
    broadphase.setVelocityPrediction(0.25f);
    gCompoundChildShapePairCallback = gCompoundCompoundChildShapePairCallback = MayShapesTouch;
}
PhysicsWorld::~PhysicsWorld() = default;

bool PhysicsWorld::Filter::needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const {
    auto& first = *static_cast<btCollisionObject*>(a->m_clientObject);
    auto& second = *static_cast<btCollisionObject*>(b->m_clientObject);
    auto body = BodyOf(first), other = BodyOf(second);
    if (body && other && (body == other || (body->family && body->family == other->family))) return false;
    auto isWalker = OwnerOf(first) == Owned::ByWalker, isOtherWalker = OwnerOf(second) == Owned::ByWalker;
    if (!first.hasContactResponse() || !second.hasContactResponse()) {
        // A zone notices bodies and walkers. If the zone belongs to a body, it also notices static colliders.
        return body || other || isWalker || isOtherWalker;
    }
    // Walker::Move() finds ground and walls itself. Bullet is only needed for bodies that push a walker.
    if (isWalker || isOtherWalker) return isWalker != isOtherWalker && IsPushed(isWalker ? second : first);
    return IsPushed(first) || IsPushed(second);
}

bool PhysicsWorld::Dispatcher::needsCollision(const btCollisionObject* a, const btCollisionObject* b) {
    if (!a->isActive() && !b->isActive()) return false;
    return MayShapesTouch(a->getCollisionShape(), b->getCollisionShape());
}

bool PhysicsWorld::MayShapesTouch(const btCollisionShape* a, const btCollisionShape* b) {
    auto mine = static_cast<const Collider*>(a->getUserPointer());
    auto theirs = static_cast<const Collider*>(b->getUserPointer());
    // The collider of a compound shape is null. Return true for it: Bullet then asks again for each of its
    // parts.
    return !mine || !theirs || MayTouch(*mine, *theirs);
}

bool PhysicsWorld::MayTouch(const Collider& a, const Collider& b) {
    auto& inside = *a.physics->inside;
    if (!(inside.layersTouched[a.Owner().Layer()] >> b.Owner().Layer() & 1)) return false;
    if (IsGuidedThrough(a, b) || IsGuidedThrough(b, a)) return false;
    return !a.hasIgnored || !b.hasIgnored || !inside.ignored.contains(PairOf(a, b));
}

uint64_t PhysicsWorld::PairOf(const Collider& a, const Collider& b) {
    auto [lower, higher] = std::minmax(a.number, b.number);
    return static_cast<uint64_t>(lower) << 32 | higher;
}

Collider* PhysicsWorld::ColliderOf(const btCollisionObject& thing, int part) {
    if (OwnerOf(thing) != Owned::ByBody) return static_cast<Collider*>(thing.getUserPointer());
    auto& colliders = static_cast<Body*>(thing.getUserPointer())->Colliders();
    if (colliders.empty()) return nullptr;
    return colliders[part >= 0 && part < static_cast<int>(colliders.size()) ? part : 0];
}

bool PhysicsWorld::IsAsleep(const Collider& collider) {
    if (collider.alone) return !collider.alone->isActive();
    return !collider.body || !collider.body->parts || !collider.body->parts->solid.isActive();
}

/// Moved zones can wait for the next step, unless a query looks for zones. This saves time, because each car
/// has several zones, which move along with it.
void PhysicsWorld::ApplyChanges(Zones zones) {
    auto follow = [](Collider& collider) { collider.Follow(); };
    movedColliders.TakeEach(follow);
    if (zones == Zones::Count) movedZones.TakeEach(follow);
    movedBodies.TakeEach([](Body& body) {
        if (body.isStale) {
            body.Build();
        } else {
            body.Follow();
        }
    });
}

void PhysicsWorld::Add(btCollisionObject& thing) {
    constexpr int All = -1;  // all bits of Bullet's masks: only Filter decides what can collide
    if (auto solid = btRigidBody::upcast(&thing)) return bullet.addRigidBody(solid, All, All);
    // Static colliders and zones are only added to the broadphase, not to Bullet's world: it goes through all
    // of its objects several times in each step, and a city has thousands of static colliders.
    auto& shape = *thing.getCollisionShape();
    btVector3 lower, upper;
    shape.getAabb(thing.getWorldTransform(), lower, upper);
    thing.setBroadphaseHandle(
        broadphase.createProxy(lower, upper, shape.getShapeType(), &thing, All, All, &dispatcher));
}

void PhysicsWorld::Remove(btCollisionObject& thing) {
    if (thing.hasContactResponse()) WakeAround(thing);
    // Do this even if the object sleeps: it may have fallen asleep since UpdateContactsOnce() added it here.
    std::erase(activatedOnce, &thing);
    if (auto solid = btRigidBody::upcast(&thing)) return bullet.removeRigidBody(solid);
    auto proxy = thing.getBroadphaseHandle();
    broadphase.getOverlappingPairCache()->cleanProxyFromPairs(proxy, &dispatcher);
    broadphase.destroyProxy(proxy, &dispatcher);
    thing.setBroadphaseHandle(nullptr);
}

void PhysicsWorld::WakeAround(const btCollisionObject& thing) {
    struct Waker : btBroadphaseAabbCallback {
        bool process(const btBroadphaseProxy* proxy) override {
            auto other = static_cast<btCollisionObject*>(proxy->m_clientObject);
            if (IsPushed(*other) && other->getActivationState() == ISLAND_SLEEPING) other->activate();
            return true;
        }
    } waker;
    auto proxy = thing.getBroadphaseHandle();
    if (!proxy) return;
    // Metres around the object in which bodies are woken. ReachUp is larger because of cars: wheels have no
    // colliders, so the lowest collider of a car is well above the ground.
    constexpr float Reach = 0.1f, ReachUp = 0.6f;
    broadphase.aabbTest(proxy->m_aabbMin - btVector3(Reach, Reach, Reach),
                        proxy->m_aabbMax + btVector3(Reach, ReachUp, Reach), waker);
}

void PhysicsWorld::UpdateContactsOnce(btCollisionObject& thing) {
    if (thing.getActivationState() == ACTIVE_TAG) return;
    thing.forceActivationState(ACTIVE_TAG);
    activatedOnce.push_back(&thing);
}

void PhysicsWorld::UpdateContacts(btCollisionObject& thing) {
    if (!IsPushed(thing)) return UpdateContactsOnce(thing);
    thing.activate();
}

void PhysicsWorld::ForgetPair(const btCollisionObject& a, const btCollisionObject& b) {
    auto first = const_cast<btBroadphaseProxy*>(a.getBroadphaseHandle());
    auto second = const_cast<btBroadphaseProxy*>(b.getBroadphaseHandle());
    auto& pairs = *broadphase.getOverlappingPairCache();
    if (auto pair = pairs.findPair(first, second)) pairs.cleanOverlappingPair(*pair, &dispatcher);
}

}  // namespace platform
