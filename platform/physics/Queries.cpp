// The queries of Physics: ray casts, sweeps, and searches for colliders in a ball or box.

#include <algorithm>

#include "platform/physics/Rays.h"

namespace platform {
namespace {

constexpr auto ByNumber = [](const Collider* collider) { return PhysicsWorld::NumberOf(*collider); };

/// Separating axis test: two boxes don't touch if there is an axis on which their projections don't overlap.
/// The axes to test are the normals of the faces, and the cross products of one edge from each box.
bool DoBoxesTouch(const btVector3& half, const btTransform& pose, const btVector3& otherHalf,
                  const btTransform& otherPose) {
    auto way = otherPose.getOrigin() - pose.getOrigin();
    auto reach = [](const btVector3& half, const btTransform& pose, const btVector3& axis) {
        auto along = axis * pose.getBasis();
        return half.dot(along.absolute());
    };
    auto isParted = [&](const btVector3& axis) {
        return axis.length2() > 1e-8f &&
               std::abs(way.dot(axis)) > reach(half, pose, axis) + reach(otherHalf, otherPose, axis);
    };
    for (int i = 0; i < 3; ++i) {
        auto face = pose.getBasis().getColumn(i);
        if (isParted(face) || isParted(otherPose.getBasis().getColumn(i))) return false;
        for (int k = 0; k < 3; ++k) {
            if (isParted(face.cross(otherPose.getBasis().getColumn(k)))) return false;
        }
    }
    return true;
}

bool DoesBallTouchBox(const btVector3& center, float radius, const btVector3& half, const btTransform& pose) {
    auto inside = pose.invXform(center), nearest = inside;
    nearest.setMin(half);
    nearest.setMax(-half);
    return inside.distance2(nearest) <= radius * radius;
}

/// Finds all colliders that overlap a ball or box. Colliders that are boxes or balls are tested here, other
/// shapes by Bullet.
struct Overlap : btBroadphaseAabbCallback {
    Overlap(PhysicsWorld& world, btConvexShape& shape, const btTransform& pose, LayerMask layers, Zones zones)
        : world(world), layers(layers), zones(zones) {
        searched.setCollisionShape(&shape);
        searched.setWorldTransform(pose);
        btVector3 lower, upper;
        shape.getAabb(pose, lower, upper);
        world.broadphase.aabbTest(lower, upper, *this);
        std::ranges::sort(found, {}, ByNumber);
    }

    bool process(const btBroadphaseProxy* proxy) override {
        auto& thing = *static_cast<btCollisionObject*>(proxy->m_clientObject);
        if (zones == Zones::Skip && !thing.hasContactResponse()) return true;
        auto& shape = *thing.getCollisionShape();
        if (shape.getShapeType() != COMPOUND_SHAPE_PROXYTYPE) {
            Try(PhysicsWorld::ColliderOf(thing, 0), shape, thing.getWorldTransform());
            return true;
        }
        auto& compound = static_cast<btCompoundShape&>(shape);
        for (int i = 0; i < compound.getNumChildShapes(); ++i) {
            Try(PhysicsWorld::ColliderOf(thing, i), *compound.getChildShape(i),
                thing.getWorldTransform() * compound.getChildTransform(i));
        }
        return true;
    }

    std::vector<Collider*> found;

private:
    void Try(Collider* collider, btCollisionShape& shape, const btTransform& pose) {
        if (collider && (layers >> collider->Owner().Layer() & 1) && Touches(shape, pose))
            found.push_back(collider);
    }

    bool Touches(btCollisionShape& shape, const btTransform& pose) {
        auto& own = *searched.getCollisionShape();
        auto& place = searched.getWorldTransform();
        auto radiusOf = [](const btCollisionShape& ball) {
            return static_cast<const btSphereShape&>(ball).getRadius();
        };
        auto halfOf = [](const btCollisionShape& box) {
            return static_cast<const btBoxShape&>(box).getHalfExtentsWithMargin();
        };
        auto isBall = own.getShapeType() == SPHERE_SHAPE_PROXYTYPE;
        if (shape.getShapeType() == BOX_SHAPE_PROXYTYPE) {
            return isBall ? DoesBallTouchBox(place.getOrigin(), radiusOf(own), halfOf(shape), pose)
                          : DoBoxesTouch(halfOf(own), place, halfOf(shape), pose);
        }
        if (shape.getShapeType() == SPHERE_SHAPE_PROXYTYPE) {
            if (!isBall) return DoesBallTouchBox(pose.getOrigin(), radiusOf(shape), halfOf(own), place);
            auto reach = radiusOf(own) + radiusOf(shape);
            return place.getOrigin().distance2(pose.getOrigin()) <= reach * reach;
        }
        struct Answer : btCollisionWorld::ContactResultCallback {
            btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int,
                                     const btCollisionObjectWrapper*, int, int) override {
                touches |= point.getDistance() <= 0;
                return 0;
            }
            bool touches = false;
        } answer;
        btCollisionObject other;
        other.setCollisionShape(&shape);
        other.setWorldTransform(pose);
        world.bullet.contactPairTest(&searched, &other, answer);
        return answer.touches;
    }

    PhysicsWorld& world;
    LayerMask layers;
    Zones zones;
    btCollisionObject searched;
};

RayWalk Walk(const Ray& ray, LayerMask layers, Zones zones) {
    return {ToBullet(ray.from), ToBullet(ray.At(ray.length)), layers, zones};
}

}  // namespace

std::optional<RayHit> Physics::Cast(const Ray& ray, LayerMask layers, Zones zones) {
    inside->ApplyChanges(zones);
    auto walk = Walk(ray, layers, zones);
    walk.Run(inside->broadphase);
    if (!walk.collider) return std::nullopt;
    auto distance = ray.length * walk.share;
    return RayHit{walk.collider, ray.At(distance), FromBullet(walk.normal), distance};
}

std::vector<RayHit> Physics::CastAll(const Ray& ray, LayerMask layers, Zones zones) {
    inside->ApplyChanges(zones);
    std::vector<RayHit> hits;
    auto walk = Walk(ray, layers, zones);
    walk.all = &hits;
    walk.Run(inside->broadphase);
    std::ranges::sort(hits, {}, [](const RayHit& hit) { return ByNumber(hit.collider); });
    return hits;
}

std::optional<RayHit> Physics::CastBall(const Ray& ray, float radius, LayerMask layers, Movers movers,
                                        const std::function<bool(const Collider&)>& counts) {
    inside->ApplyChanges(Zones::Skip);
    btSphereShape ball(radius);
    Sweep sweep(ToBullet(ray.from), ToBullet(ray.At(ray.length)), layers);
    sweep.movers = movers;
    if (counts) sweep.counts = &counts;
    sweep.Run(*inside, ball);
    if (!sweep.collider) return std::nullopt;
    return RayHit{sweep.collider, FromBullet(sweep.m_hitPointWorld), FromBullet(sweep.m_hitNormalWorld),
                  ray.length * sweep.m_closestHitFraction};
}

std::vector<Collider*> Physics::Within(const Vector3& center, float radius, LayerMask layers, Zones zones) {
    inside->ApplyChanges(zones);
    btSphereShape ball(radius);
    return Overlap(*inside, ball, btTransform(btQuaternion::getIdentity(), ToBullet(center)), layers, zones)
        .found;
}

std::vector<Collider*> Physics::WithinBox(const Vector3& center, const Vector3& size,
                                          const Quaternion& rotation, LayerMask layers, Zones zones) {
    inside->ApplyChanges(zones);
    btBoxShape box(ToBullet(size * 0.5f));
    return Overlap(*inside, box, btTransform(ToBullet(rotation), ToBullet(center)), layers, zones).found;
}

// Methods of Sweep, which Walker and Physics::CastBall() use

Sweep::Sweep(const btVector3& from, const btVector3& to, LayerMask layers, const Collider* walker)
    : ClosestConvexResultCallback(from, to), layers(layers), walker(walker) {
    m_collisionFilterGroup = m_collisionFilterMask = -1;
}

bool Sweep::MayHit(const Collider& other) const {
    if (!(layers >> other.Owner().Layer() & 1)) return false;
    if (walker && (!PhysicsWorld::MayTouch(*walker, other) || other.Owner().IsBelow(walker->Owner())))
        return false;
    return !counts || (*counts)(other);
}

/// Returns false for zones, and for other objects that the sweep can't hit. Bullet then skips the test of
/// their shapes. It takes long for a large mesh, and even longer for a shape in which the sweep starts, for
/// example the walker's own. The colliders of a compound shape are checked later, in addSingleResult().
bool Sweep::needsCollision(btBroadphaseProxy* proxy) const {
    auto& thing = *static_cast<btCollisionObject*>(proxy->m_clientObject);
    auto isMover = thing.getUserIndex() != static_cast<int>(Owned::ByCollider);
    if (!thing.hasContactResponse() || movers == (isMover ? Movers::Skip : Movers::Only)) return false;
    auto hasParts = thing.getCollisionShape()->getShapeType() == COMPOUND_SHAPE_PROXYTYPE;
    auto collider = PhysicsWorld::ColliderOf(thing, 0);
    return hasParts || (collider && MayHit(*collider));
}

btScalar Sweep::addSingleResult(btCollisionWorld::LocalConvexResult& result, bool isWorldNormal) {
    constexpr btScalar GoOn = 1;
    auto& thing = *result.m_hitCollisionObject;
    auto part = result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : 0;
    auto other = PhysicsWorld::ColliderOf(thing, part);
    if (!other || !MayHit(*other)) return GoOn;
    auto normal = isWorldNormal ? result.m_hitNormalLocal
                                : thing.getWorldTransform().getBasis() * result.m_hitNormalLocal;
    // Ignore a surface if the shape moves away from it or along it.
    if (normal.dot(m_convexToWorld - m_convexFromWorld) >= 0) return GoOn;
    collider = other;
    return ClosestConvexResultCallback::addSingleResult(result, isWorldNormal);
}

void Sweep::Run(PhysicsWorld& world, const btConvexShape& shape) {
    btTransform from(btQuaternion::getIdentity(), m_convexFromWorld);
    btTransform to(btQuaternion::getIdentity(), m_convexToWorld);
    world.bullet.convexSweepTest(&shape, from, to, *this);
}

}  // namespace platform
