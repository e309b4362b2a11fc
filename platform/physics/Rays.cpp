#include "platform/physics/Rays.h"

#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

namespace platform {
namespace {

bool CutBox(const btVector3& half, const btTransform& pose, const btVector3& from, const btVector3& to,
            float& share, btVector3& normal) {
    auto start = pose.invXform(from);
    auto way = pose.getBasis().transpose() * (to - from);
    float in = 0, out = share;
    int axis = -1;
    float side = 0;
    for (int i = 0; i < 3; ++i) {
        if (std::abs(way[i]) < 1e-9f) {
            if (std::abs(start[i]) > half[i]) return false;
            continue;
        }
        float front = way[i] > 0 ? -1 : 1;
        auto near = (front * half[i] - start[i]) / way[i];
        auto far = (-front * half[i] - start[i]) / way[i];
        if (near > in) in = near, axis = i, side = front;
        out = std::min(out, far);
        if (in > out) return false;
    }
    if (axis < 0) return false;
    share = in;
    normal = pose.getBasis().getColumn(axis) * side;
    return true;
}

bool CutBall(float radius, const btVector3& center, const btVector3& from, const btVector3& to, float& share,
             btVector3& normal) {
    auto start = from - center, way = to - from;
    auto a = way.length2(), b = start.dot(way), c = start.length2() - radius * radius;
    auto root = b * b - a * c;
    if (c < 0 || b >= 0 || root < 0) return false;
    auto near = (-b - std::sqrt(root)) / a;
    if (near > share) return false;
    share = near;
    normal = (start + way * near) / radius;
    return true;
}

/// Uses & instead of && to avoid branches: FindNear() calls it for very many boxes.
bool DoBoxesMeet(const btVector3& lower, const btVector3& upper, const btVector3& otherLower,
                 const btVector3& otherUpper) {
    return (lower.x() <= otherUpper.x()) & (lower.y() <= otherUpper.y()) & (lower.z() <= otherUpper.z()) &
           (upper.x() >= otherLower.x()) & (upper.y() >= otherLower.y()) & (upper.z() >= otherLower.z());
}

}  // namespace

/// Searches Bullet's tree of bounding boxes once for all wheels of a vehicle. This is faster than casting a
/// ray through the tree for each wheel.
const std::vector<const btBroadphaseProxy*>& FindNear(const btDbvtBroadphase& broadphase,
                                                      const btVector3& lower, const btVector3& upper) {
    // Static to reuse their memory; for the main thread only.
    static std::vector<const btBroadphaseProxy*> found;
    static std::vector<const btDbvtNode*> open;
    auto look = [&](const btDbvtNode* node) {
        if (DoBoxesMeet(lower, upper, node->volume.Mins(), node->volume.Maxs())) open.push_back(node);
    };
    found.clear();
    for (auto& set : broadphase.m_sets) {
        if (set.m_root) look(set.m_root);
        while (!open.empty()) {
            auto node = open.back();
            open.pop_back();
            if (node->isleaf()) {
                found.push_back(static_cast<const btBroadphaseProxy*>(node->data));
            } else {
                look(node->childs[0]);
                look(node->childs[1]);
            }
        }
    }
    return found;
}

RayWalk::RayWalk(const btVector3& from, const btVector3& to, LayerMask layers, Zones zones)
    : from(from), to(to), layers(layers), zones(zones) {
    auto direction = (to - from).normalized();
    for (int i = 0; i < 3; ++i) {
        m_rayDirectionInverse[i] = direction[i] == 0 ? 1e30f : 1 / direction[i];
        m_signs[i] = m_rayDirectionInverse[i] < 0;
    }
    m_lambda_max = direction.dot(to - from);
}

void RayWalk::Run(const btDbvtBroadphase& broadphase) {
    struct Visitor : btDbvt::ICollide {
        explicit Visitor(RayWalk& walk) : walk(walk) {}
        void Process(const btDbvtNode* leaf) override {
            walk.process(static_cast<const btBroadphaseProxy*>(leaf->data));
        }
        RayWalk& walk;
    } visitor(*this);
    for (auto& set : broadphase.m_sets) btDbvt::rayTest(set.m_root, from, to, visitor);
}

void RayWalk::Run(const std::vector<const btBroadphaseProxy*>& near) {
    auto lower = from, upper = from;
    lower.setMin(to);
    upper.setMax(to);
    for (auto proxy : near) {
        if (DoBoxesMeet(lower, upper, proxy->m_aabbMin, proxy->m_aabbMax)) process(proxy);
    }
}

bool RayWalk::process(const btBroadphaseProxy* proxy) {
    auto& thing = *static_cast<const btCollisionObject*>(proxy->m_clientObject);
    if (&thing == without || (zones == Zones::Skip && !thing.hasContactResponse())) return true;
    auto& shape = *thing.getCollisionShape();
    auto& pose = thing.getWorldTransform();
    if (shape.getShapeType() != COMPOUND_SHAPE_PROXYTYPE) {
        if (auto found = PhysicsWorld::ColliderOf(thing, 0)) Cut(*found, shape, pose, thing);
        return true;
    }
    auto& compound = static_cast<const btCompoundShape&>(shape);
    for (int i = 0; i < compound.getNumChildShapes(); ++i) {
        Cut(*PhysicsWorld::ColliderOf(thing, i), *compound.getChildShape(i),
            pose * compound.getChildTransform(i), thing);
    }
    return true;
}

void RayWalk::Cut(Collider& part, const btCollisionShape& shape, const btTransform& pose,
                  const btCollisionObject& thing) {
    if (!(layers >> part.Owner().Layer() & 1)) return;
    auto reach = all ? 1 : share;
    btVector3 facing;
    if (shape.getShapeType() == BOX_SHAPE_PROXYTYPE) {
        auto half = static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin();
        if (!CutBox(half, pose, from, to, reach, facing)) return;
    } else if (shape.getShapeType() == SPHERE_SHAPE_PROXYTYPE) {
        auto radius = static_cast<const btSphereShape&>(shape).getRadius();
        if (!CutBall(radius, pose.getOrigin(), from, to, reach, facing)) return;
    } else {
        btCollisionWorld::ClosestRayResultCallback result(from, to);
        result.m_closestHitFraction = reach;
        result.m_flags = btTriangleRaycastCallback::kF_FilterBackfaces;
        btTransform start(btQuaternion::getIdentity(), from), end(btQuaternion::getIdentity(), to);
        btCollisionWorld::rayTestSingle(start, end, const_cast<btCollisionObject*>(&thing), &shape, pose,
                                        result);
        if (!result.hasHit()) return;
        reach = result.m_closestHitFraction;
        facing = result.m_hitNormalWorld.normalized();
    }
    if (all) {
        auto way = to - from;
        all->push_back({&part, FromBullet(from + way * reach), FromBullet(facing), way.length() * reach});
    } else {
        collider = &part;
        share = reach;
        normal = facing;
    }
}

}  // namespace platform
