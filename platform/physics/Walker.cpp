#include "platform/physics/Walker.h"

#include <algorithm>
#include <cmath>

#include "platform/physics/Rays.h"
#include "platform/scene/FrameCallbacks.h"

namespace platform {
namespace {

constexpr float Skin = WalkersSkin;
constexpr int MostSlides = 4;  // a move ends after sliding along so many surfaces

}  // namespace

/// Computes a movement of the walker. Walk() moves it horizontally, and climbs a step if the walker gets
/// further that way. Slide() moves it in any direction, but climbs no steps.
struct Walker::Mover {
    struct Met {
        Collider* collider;
        btVector3 point, normal, direction;
    };

    Mover(Walker& walker)
        : walker(walker),
          world(*walker.physics->inside),
          shape(static_cast<const btConvexShape&>(*walker.shape)),
          level(std::cos(walker.steepest * DegreesToRadians)),
          at(walker.alone->getWorldTransform().getOrigin()) {}

    float Try(const btVector3& by, Met& met) const;
    bool IsLevel(const Met& met) const;
    void Slide(btVector3 by, bool isFalling);
    void Walk(const btVector3& by);
    void GetFree();
    void NotifyListeners() const;

    Walker& walker;
    PhysicsWorld& world;
    const btConvexShape& shape;
    float level;   ///< the walker can stand on a surface if the y of its normal is greater
    btVector3 at;  ///< middle of the capsule
    bool isGrounded = false;
    std::array<Met, 3 * MostSlides> met;  ///< hits of three sweeps: forward, forward again above a step, down
    size_t metCount = 0;
};

/// Returns which share of the movement `by` is possible, 0 to 1, but doesn't move the walker. If something is
/// in the way, it is stored in `met`.
float Walker::Mover::Try(const btVector3& by, Met& met) const {
    auto length = by.length();
    if (length < 1e-6f) return 1;
    auto direction = by / length;
    Sweep sweep(at, at + direction * (length + Skin), Layers::All, &walker);
    sweep.Run(world, shape);
    if (!sweep.collider) return 1;
    met = {sweep.collider, sweep.m_hitPointWorld, sweep.m_hitNormalWorld, direction};
    return std::clamp((sweep.m_closestHitFraction * (length + Skin) - Skin) / length, 0.0f, 1.0f);
}

/// Whether the walker can stand on what it met: level ground, or the edge of level ground.
bool Walker::Mover::IsLevel(const Met& met) const {
    if (met.normal.y() > level) return true;
    if (met.normal.y() < 0.05f) return false;
    constexpr float Inward = 0.03f, Above = 0.1f;
    auto inward = btVector3(-met.normal.x(), 0, -met.normal.z()).normalized() * Inward;
    auto over = met.point + inward + btVector3(0, Above, 0);
    RayWalk ray(over, over - btVector3(0, 2 * Above, 0), world.layersTouched[walker.Owner().Layer()],
                Zones::Skip);
    ray.without = walker.alone.get();
    world.broadphase.rayTest(ray.from, ray.to, ray);
    return ray.collider && ray.normal.y() > level;
}

void Walker::Mover::Slide(btVector3 by, bool isFalling) {
    auto first = by;
    for (int i = 0; i < MostSlides && by.length2() > 1e-10f; ++i) {
        auto& now = met[metCount];
        auto share = Try(by, now);
        at += by * share;
        if (share >= 1) return;
        now.direction = first.normalized();
        ++metCount;
        auto isFloor = isFalling ? IsLevel(now) : now.normal.y() > level;
        isGrounded |= isFloor;
        if (isFloor && isFalling) return;
        auto wall = now.normal;
        if (!isFloor && !isFalling) {  // too steep to stand on: treat it as a vertical wall
            wall.setY(0);
            if (wall.length2() < 1e-6f) return;
            wall.normalize();
        }
        by *= 1 - share;
        by -= wall * by.dot(wall);
        if (!isFalling && by.dot(first) <= 0) return;
    }
}

void Walker::Mover::Walk(const btVector3& by) {
    auto start = at;
    Slide(by, false);
    auto count = metCount;
    auto isWall = [&](const Met& one) { return one.normal.y() <= level; };
    auto here = at;
    auto reach = (at - start).dot(by);
    // If the walker got no further than this share of the distance `by`, try to climb a step even if it met
    // no wall: the edge of a kerb can stop it, but count as level ground.
    constexpr float Held = 0.1f;
    if (reach > Held * by.length2() && std::none_of(met.begin(), met.begin() + count, isWall)) return;

    // Try again from the height of a step, then go down onto the step.
    at = start;
    Met ignored;
    auto up = walker.stepHeight * Try({0, walker.stepHeight, 0}, ignored);
    at.setY(at.y() + up);
    Slide(by, false);
    auto further = (at - start).dot(by);
    Met floor;
    auto down = Try({0, -up, 0}, floor);
    at.setY(at.y() - up * down);
    auto highest = start.y() - walker.Height() / 2 + walker.stepHeight + Skin;
    auto isStep = down < 1 && IsLevel(floor) && floor.point.y() <= highest;
    if (!isStep || further <= reach + 1e-7f) at = here;
    metCount = count;
}

/// Moves the walker out of colliders that overlap it, upwards or sideways.
void Walker::Mover::GetFree() {
    struct Deepest : btCollisionWorld::ContactResultCallback {
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int indexOfA,
                                 const btCollisionObjectWrapper* b, int, int indexOfB) override {
            auto isFirst = a->getCollisionObject() == walker->alone.get();
            auto& other = *(isFirst ? b : a)->getCollisionObject();
            auto collider = PhysicsWorld::ColliderOf(other, isFirst ? indexOfB : indexOfA);
            auto depth = -point.getDistance();
            if (!other.hasContactResponse() || depth <= 0 || !collider) return 0;
            if (!PhysicsWorld::MayTouch(*walker, *collider) || collider->Owner().IsBelow(walker->Owner()))
                return 0;
            auto way = point.m_normalWorldOnB * (isFirst ? depth : -depth);
            // Never move it down: under a low ceiling, that would push it through the ground.
            way.setY(std::max(way.y(), 0.0f));
            if (way.length2() > out.length2()) out = way;
            return 0;
        }
        Walker* walker;
        btVector3 out{0, 0, 0};
    };
    constexpr int MostTries = 3;
    for (int i = 0; i < MostTries; ++i) {
        Deepest deepest;
        deepest.walker = &walker;
        deepest.m_collisionFilterGroup = deepest.m_collisionFilterMask = -1;
        walker.alone->getWorldTransform().setOrigin(at);
        world.bullet.contactTest(walker.alone.get(), deepest);
        if (deepest.out.fuzzyZero()) return;
        // Move the walker a little further: if it just touched the wall, it would get stuck to it.
        at += deepest.out + deepest.out.normalized() * Skin;
    }
}

/// Calls the listeners. They may destroy colliders, whose memory stays valid until the end of the frame.
void Walker::Mover::NotifyListeners() const {
    auto& object = walker.Owner();
    for (size_t i = 0; metCount > 0 && i < object.Components().size(); ++i) {
        auto component = object.Components()[i].Held();
        auto listener = dynamic_cast<WalkerListener*>(component);
        if (!listener) continue;
        for (auto& [other, point, normal, direction] : std::span(met).first(metCount)) {
            if (!walker.physics || component->IsDestroyed() || !other->IsActive()) continue;
            CallBack(*component, "OnBump", [&] {
                listener->OnBump(
                    {walker, *other, FromBullet(point), FromBullet(normal), FromBullet(direction)});
            });
        }
    }
}

Walker::Walker() {
    form = Form::Capsule;
    size = {0.56f, 1.8f, 0.56f};
    center = {0, 0.9f, 0};
}
Walker::~Walker() = default;

void Walker::Describe(TypeBuilder<Walker>& type) {
    type.Field<&Walker::mass>().Field<&Walker::stepHeight>().Field<&Walker::steepest>();
}

void Walker::OnEnable() {
    Collider::OnEnable();
    physics->inside->walkers.push_back(this);
}

void Walker::OnDisable() {
    if (physics) std::erase(physics->inside->walkers, this);
    Collider::OnDisable();
    isGrounded = false;
}

std::unique_ptr<btCollisionObject> Walker::MakeAlone() {
    auto solid = std::make_unique<btRigidBody>(mass, nullptr, shape.get());
    solid->setUserIndex(static_cast<int>(Owned::ByWalker));
    solid->setFlags(BT_DISABLE_WORLD_GRAVITY);
    solid->setAngularFactor(0);
    solid->setFriction(0);
    return solid;
}

bool Walker::Move(const Vector3& by) {
    if (!physics) return false;
    // Each part of a way can climb one step and pass one corner. At a low frame rate, one part isn't enough.
    constexpr float Longest = 0.2f;  // metres
    auto parts = std::ceil(std::max(std::hypot(by.x, by.z) / Longest, 1.0f));
    for (auto left = parts; left > 0; --left) MovePart(by * (1 / parts), left == 1);
    return isGrounded;
}

void Walker::MovePart(const Vector3& by, bool isLast) {
    physics->inside->ApplyChanges(Zones::Skip);
    Mover mover(*this);
    mover.GetFree();
    if (by.x != 0 || by.z != 0) mover.Walk({by.x, 0, by.z});
    mover.isGrounded = false;
    if (by.y != 0) mover.Slide({0, by.y, 0}, by.y < 0);
    isGrounded = mover.isGrounded;
    PutAt(mover.at);

    // Listeners are told only what the walker met in the last part. What stopped it in an earlier part
    // usually still stops it then.
    if (isLast) mover.NotifyListeners();
}

void Walker::PutAt(const btVector3& middle) {
    Owner().SetPosition(FromBullet(middle) - Owner().Rotation() * ScaledCenter());
    Follow();
}

void Walker::Follow() {
    if (Owner().Scale() != shapedScale) return Reshape();
    auto before = alone->getWorldTransform().getOrigin();
    Place();
    auto& solid = static_cast<btRigidBody&>(*alone);
    solid.setInterpolationWorldTransform(solid.getWorldTransform());
    if (solid.getWorldTransform().getOrigin() == before) return;
    solid.activate();
    physics->inside->bullet.updateSingleAabb(&solid);
}

void Walker::BeginStep() {
    // In each step the walker keeps this share of the speed that bodies gave it by pushing. Below the least
    // speed (m/s) it stops.
    constexpr float Kept = 0.9f, Least = 0.1f;
    auto& solid = static_cast<btRigidBody&>(*alone);
    if (!solid.isActive()) return;
    auto speed = solid.getLinearVelocity() * Kept;
    solid.setLinearVelocity(speed.length() < Least ? btVector3(0, 0, 0) : speed);
}

/// If a body has pushed the walker in this step, moves the walker's object accordingly, as far as walls
/// allow.
void Walker::EndStep() {
    auto& solid = static_cast<btRigidBody&>(*alone);
    if (!solid.isActive()) return;
    auto pushed = solid.getWorldTransform().getOrigin();
    auto own = TransformOf(Owner()) * ToBullet(ScaledCenter());
    constexpr float Least = 1e-4f;
    if ((pushed - own).length() < Least) return Follow();
    Mover mover(*this);
    mover.at = own;
    mover.Slide(pushed - own, false);
    PutAt(mover.at);
}

void RegisterWalker(TypeRegistry& types) { AddComponent<Walker, Collider>(types, "Platform.Walker"); }

}  // namespace platform
