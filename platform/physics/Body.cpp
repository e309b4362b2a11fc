#include "platform/physics/Body.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/physics/PhysicsWorld.h"
#include "platform/physics/Wheel.h"

namespace platform {
namespace {

// Bodies that are slower than this for two seconds fall asleep: m/s, radians per second. With Bullet's own
// limits, slow walkers would fall asleep.
constexpr float RestSpeed = 0.15f, RestTurning = 0.2f;
// Kilograms. With a mass of 0, Bullet would make the body immovable, and Wheel would divide by zero.
constexpr float LeastMass = 0.001f;
// Metres. A kinematic body that moves further in one step is teleported: it pushes nothing on its way.
constexpr float Teleport = 2;

}  // namespace

Body::Body() = default;
Body::~Body() = default;

void Body::Describe(TypeBuilder<Body>& type) {
    type.Field<&Body::mass>()
        .Field<&Body::drag>()
        .Field<&Body::turnDrag>()
        .Field<&Body::hasWeight>()
        .Field<&Body::isKinematic>()
        .Field<&Body::isUpright>()
        .Field<&Body::isSmooth>()
        .Field<&Body::isFast>()
        .Field<&Body::massCenter>();
}

// Enabling, the Bullet body, and poses

void Body::OnEnable() {
    physics = &Physics::Current();
    auto& bodies = physics->inside->bodies;
    index = static_cast<uint32_t>(bodies.size());
    bodies.push_back(this);
    for (auto collider : Owner().FindAllBelow<Collider>()) {
        if (!collider->physics || collider->FindBody() != this || collider->body == this) continue;
        collider->Detach();
        collider->Attach();
    }
    for (auto wheel : Owner().FindAllBelow<Wheel>()) {
        if (wheel->IsActive()) wheel->Join();
    }
    MarkStale();
    Owner().Watch(*this);
}

void Body::OnDisable() {
    if (!physics) return;
    Owner().Unwatch(*this);
    velocity = turning = {};  // when the body is enabled again, it starts at rest
    auto& inside = *physics->inside;
    inside.movedBodies.Remove(*this);
    inside.bodies[index] = nullptr;
    ++inside.gaps;
    if (movingAt != ~0u) inside.moving[std::exchange(movingAt, ~0u)] = nullptr;
    if (parts) {
        // Remove its joints: Bullet must not keep them without the body.
        for (int i = parts->solid.getNumConstraintRefs(); i-- > 0;)
            inside.bullet.removeConstraint(parts->solid.getConstraintRef(i));
        inside.Remove(parts->solid);
    }
    parts.reset();
    physics = nullptr;
    isStale = false;
    auto left = colliders;
    left.insert(left.end(), zones.begin(), zones.end());
    // Colliders that stay active become static, or join the body of a parent object.
    for (auto collider : left) {
        collider->Detach();
        if (collider->IsActive() && collider->physics) collider->Attach();
    }
}

/// Ignores changes while physics writes the poses of moving bodies. This object may then move along with a
/// parent object, but it gets the pose of its own body right afterwards.
void Body::OnPoseChange() {
    if (movingAt == ~0u || !physics->inside->isShowing) physics->inside->movedBodies.Add(*this);
}

void Body::MarkStale() {
    if (!physics) return;
    isStale = true;
    physics->inside->movedBodies.Add(*this);
}

Body::Parts* Body::Live() const {
    if (physics && isStale) const_cast<Body*>(this)->Build();
    return parts.get();
}

void Body::Build() {
    auto& inside = *physics->inside;
    if (parts) {
        TakePose();
        // Bullet calculates a velocity for kinematic bodies from how they were moved. It must not be kept.
        auto isMoving = !isKinematic && !parts->solid.isKinematicObject();
        velocity = isMoving ? FromBullet(parts->solid.getLinearVelocity()) : Vector3{};
        turning = isMoving ? FromBullet(parts->solid.getAngularVelocity()) : Vector3{};
        inside.Remove(parts->solid);
    }
    isStale = false;

    auto center = MassCenter();
    auto compound = std::make_unique<btCompoundShape>();
    btCollisionShape* shape = compound.get();
    float grip = 0;
    for (auto collider : colliders) {
        auto part = collider->PoseIn(*this);
        part.setOrigin(part.getOrigin() - ToBullet(center));
        compound->addChildShape(part, collider->shape.get());
        grip += collider->grip / static_cast<float>(colliders.size());
        auto isPlain =
            colliders.size() == 1 && &collider->Owner() == &Owner() && part.getOrigin().length2() < 1e-8f;
        if (isPlain) shape = collider->shape.get();
    }

    mass = std::max(mass, LeastMass);
    auto weight = isKinematic ? 0 : mass;
    btVector3 inertia = btVector3(1, 1, 1) * (weight * 0.1f);  // for a body without colliders
    if (!colliders.empty() && !isKinematic) shape->calculateLocalInertia(mass, inertia);
    if (family) {  // a limb of a ragdoll: raise its small inertia, or it would shake
        auto most = inertia[inertia.maxAxis()] / 2;
        inertia.setMax({most, most, most});
    }
    if (isUpright) inertia.setZero();
    if (!parts) {
        parts = std::make_unique<Parts>(
            btRigidBody::btRigidBodyConstructionInfo(weight, nullptr, shape, inertia));
        parts->solid.setUserIndex(static_cast<int>(Owned::ByBody));
        parts->solid.setUserPointer(this);
        parts->solid.setSleepingThresholds(RestSpeed, RestTurning);
        parts->last = parts->now = parts->shown = Pose::Of(Owner());
    }
    auto& solid = parts->solid;
    solid.setCollisionShape(shape);
    parts->compound = shape == compound.get() ? std::move(compound) : nullptr;
    parts->center = ToBullet(center);
    solid.setMassProps(weight, inertia);
    solid.setCollisionFlags(isKinematic ? btCollisionObject::CF_KINEMATIC_OBJECT : 0);
    solid.setAngularFactor(isUpright ? 0 : 1);
    solid.setFriction(Collider::Friction * grip);
    solid.setWorldTransform(parts->CenterPose());
    solid.setInterpolationWorldTransform(parts->CenterPose());
    solid.setLinearVelocity(isKinematic ? btVector3(0, 0, 0) : ToBullet(velocity));
    solid.setAngularVelocity(isKinematic ? btVector3(0, 0, 0) : ToBullet(turning));
    solid.updateInertiaTensor();
    inside.Add(solid);
    solid.forceActivationState(ACTIVE_TAG);
    solid.setDeactivationTime(0);
    // OnPoseChange() is called again only after the pose was read. Read it now, to notice the next change.
    Owner().ToWorld();
}

/// Takes over only what other code has changed, because the object may show an interpolated pose. If only its
/// position was set, the body keeps its simulated rotation, and the other way round.
bool Body::TakePose() {
    auto pose = Pose::Of(Owner());
    Owner().ToWorld();
    auto isMoved = pose.position != parts->shown.position, isTurned = pose.rotation != parts->shown.rotation;
    if (isMoved) parts->last.position = parts->now.position = pose.position;
    if (isTurned) parts->last.rotation = parts->now.rotation = pose.rotation;
    parts->shown = pose;
    return isMoved || isTurned;
}

void Body::Follow() {
    if (!TakePose()) return;
    auto& solid = parts->solid;
    auto pose = parts->CenterPose();
    auto isFar = (pose.getOrigin() - solid.getWorldTransform().getOrigin()).length() > Teleport;
    if (isFar) physics->inside->WakeAround(solid);
    solid.setWorldTransform(pose);
    if (!isKinematic || isFar) solid.setInterpolationWorldTransform(pose);
    if (!isKinematic) solid.updateInertiaTensor();
    solid.activate(true);
}

void Body::UpdateCollider(const Collider& collider) {
    if (isStale) return;
    if (!parts->compound) return MarkStale();
    auto index = static_cast<int>(std::ranges::find(colliders, &collider) - colliders.begin());
    auto part = collider.PoseIn(*this);
    part.setOrigin(part.getOrigin() - parts->center);
    auto& known = parts->compound->getChildTransform(index);
    constexpr float Least = 1e-4f;
    if ((part.getOrigin() - known.getOrigin()).length() < Least &&
        std::abs(part.getRotation().dot(known.getRotation())) > 1 - Least * Least)
        return;
    parts->compound->updateChildTransform(index, part);
    Wake();
}

void Body::BeginStep() {
    auto& solid = parts->solid;
    parts->before = solid.getLinearVelocity();
    if (isKinematic) return;
    constexpr auto Length = Clock::FixedStep();
    if (drag != 0) solid.setLinearVelocity(parts->before * std::max(0.0f, 1 - drag * Length));
    if (turnDrag != 0)
        solid.setAngularVelocity(solid.getAngularVelocity() * std::max(0.0f, 1 - turnDrag * Length));
    if ((solid.getGravity().y() != 0) != hasWeight)
        solid.setGravity(hasWeight ? physics->inside->bullet.getGravity() : btVector3(0, 0, 0));
    auto sweeps = solid.getCcdMotionThreshold() != 0;
    if (sweeps != isFast) {
        btVector3 lower, upper;
        solid.getCollisionShape()->getAabb(btTransform::getIdentity(), lower, upper);
        auto thinnest = (upper - lower)[(upper - lower).minAxis()] / 2;
        solid.setCcdMotionThreshold(isFast ? thinnest : 0);
        solid.setCcdSweptSphereRadius(isFast ? thinnest * 0.8f : 0);
    }
}

void Body::EndStep() {
    auto& pose = parts->solid.getWorldTransform();
    auto turn = pose.getRotation();
    parts->last = std::exchange(
        parts->now, {FromBullet(pose.getOrigin() - quatRotate(turn, parts->center)), FromBullet(turn)});
    Show(1);
}

void Body::Show(float share) {
    auto [place, turn] = parts->now;
    if (share < 1) {
        auto& last = parts->last;
        auto to = ToBullet(turn), from = ToBullet(last.rotation);
        if (from.dot(to) < 0) from = -from;
        // The rotations are close to each other, so a linear mix is enough.
        turn = FromBullet((from * (1 - share) + to * share).normalized());
        place = last.position + (place - last.position) * share;
    }
    auto& object = Owner();
    object.SetRotation(turn);
    object.SetPosition(place);
    parts->shown = Pose::Of(object);
    // OnPoseChange() is called again only after a pose was read. Read all now, to notice the next changes.
    object.ToWorld();
    for (auto collider : colliders) {
        if (&collider->Owner() != &object) collider->Owner().ToWorld();
    }
}

// Mass, mass centre and kind of movement

void Body::SetMass(float kilograms) {
    if (kilograms == mass) return;
    mass = kilograms;
    MarkStale();
}
void Body::SetKinematic(bool value) {
    if (value == isKinematic) return;
    isKinematic = value;
    MarkStale();
}
void Body::SetUpright(bool value) {
    if (value == isUpright) return;
    isUpright = value;
    MarkStale();
}
void Body::SetGuided(bool value) {
    if (value == isGuided) return;
    isGuided = value;
    auto live = Live();
    if (!live || !value) return;
    // A guided body passes through meshes. Remove its contacts, or those with meshes would still stop it.
    auto& inside = *physics->inside;
    auto proxy = live->solid.getBroadphaseHandle();
    inside.broadphase.getOverlappingPairCache()->cleanProxyFromPairs(proxy, &inside.dispatcher);
}
void Body::SetMassCenter(const Vector3& value) {
    massCenter = value;
    MarkStale();
}

Vector3 Body::MassCenter() const {
    if (massCenter) return *massCenter;
    Vector3 sum;
    float volume = 0;
    for (auto collider : colliders) {
        auto part = collider->PoseIn(*this);
        btVector3 lower, upper;
        collider->shape->getAabb(btTransform::getIdentity(), lower, upper);
        auto size = upper - lower;
        auto own = size.x() * size.y() * size.z();
        sum = sum + FromBullet(part * ((lower + upper) / 2)) * own;
        volume += own;
    }
    return volume > 0 ? sum * (1 / volume) : Vector3{};
}

// Velocity, pushes and sleep

Vector3 Body::Velocity() const {
    auto live = Live();
    return live ? FromBullet(live->solid.getLinearVelocity()) : velocity;
}
void Body::SetVelocity(const Vector3& value) {
    velocity = value;
    if (isKinematic) return;
    if (auto live = Live()) {
        live->solid.setLinearVelocity(ToBullet(value));
        if (value != Vector3{}) live->solid.activate();
    }
}
Vector3 Body::Turning() const {
    auto live = Live();
    return live ? FromBullet(live->solid.getAngularVelocity()) : turning;
}
void Body::SetTurning(const Vector3& value) {
    turning = value;
    if (isKinematic) return;
    if (auto live = Live()) {
        live->solid.setAngularVelocity(ToBullet(value));
        if (value != Vector3{}) live->solid.activate();
    }
}
Vector3 Body::VelocityBefore() const { return parts ? FromBullet(parts->before) : velocity; }

void Body::Push(const Vector3& by, PushKind kind, std::optional<Vector3> at) {
    auto live = Live();
    if (!live || isKinematic) return;
    auto& solid = live->solid;
    auto arm = at ? ToBullet(*at) - solid.getWorldTransform().getOrigin() : btVector3(0, 0, 0);
    solid.activate();
    if (kind == PushKind::Force) {
        solid.applyForce(ToBullet(by), arm);
    } else {
        solid.applyImpulse(ToBullet(by) * (kind == PushKind::Speed ? mass : 1), arm);
    }
}

void Body::Twist(const Vector3& by, PushKind kind) {
    auto live = Live();
    if (!live || isKinematic) return;
    auto& solid = live->solid;
    solid.activate();
    if (kind == PushKind::Force) {
        solid.applyTorque(ToBullet(by));
    } else if (kind == PushKind::Impulse) {
        solid.applyTorqueImpulse(ToBullet(by));
    } else {
        solid.setAngularVelocity(solid.getAngularVelocity() + ToBullet(by) * solid.getAngularFactor());
    }
}

void Body::PushAway(const Vector3& from, float radius, float speed, float lift) {
    auto live = Live();
    if (!live || isKinematic) return;
    auto center = FromBullet(live->solid.getWorldTransform().getOrigin());
    auto share = 1 - (center - from).Length() / radius;
    if (!(share > 0)) return;
    auto away = center - (from - Vector3{0, lift, 0});
    Push((away == Vector3{} ? Vector3{0, 1, 0} : Normalized(away)) * (speed * share), PushKind::Speed);
}

bool Body::IsAsleep() const {
    auto live = Live();
    return !live || !live->solid.isActive();
}
void Body::Sleep() {
    auto live = Live();
    if (!live) return;
    live->solid.setLinearVelocity({0, 0, 0});
    live->solid.setAngularVelocity({0, 0, 0});
    live->solid.forceActivationState(ISLAND_SLEEPING);
}
void Body::Wake() {
    if (auto live = Live()) live->solid.activate(true);
}

void RegisterBody(TypeRegistry& types) { AddComponent<Body>(types, "Platform.Body"); }

}  // namespace platform
