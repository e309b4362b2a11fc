#include "platform/physics/Wheel.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/physics/Rays.h"

namespace platform {
namespace {

constexpr auto Length = Clock::FixedStep();
// Metres per second. A wheel that moves ahead more slowly has its full grip: slip, the sideways speed divided
// by the speed ahead, isn't meaningful then.
constexpr float Crawling = 1;
constexpr float FastestSpin = 300;  // radians per second; limit for wheels in the air
// Radians per second. If the motor is too strong for the grip, a wheel spins faster than it would roll, but
// by no more than this.
constexpr float MostWheelspin = 60;
// Solver iterations in each step. The forces of a car's wheels depend on each other, so each iteration
// corrects those of all wheels once more.
constexpr int Rounds = 4;

/// The effective mass: an impulse along `direction`, divided by it, is the change of speed at the point where
/// the impulse acts. `arm` leads from the mass centre to this point.
float MassAt(const btRigidBody& solid, const btVector3& arm, const btVector3& direction) {
    auto turn = arm.cross(direction);
    return 1 / (solid.getInvMass() + turn.dot(solid.getInvInertiaTensorWorld() * turn));
}

}  // namespace

void Grip::Describe(TypeBuilder<Grip>& type) {
    type.Field<&Grip::peakSlip>().Field<&Grip::peak>().Field<&Grip::slidingSlip>().Field<&Grip::sliding>();
}

float Grip::At(float slip) const {
    slip = std::abs(slip);
    if (slip < peakSlip) {
        auto share = slip / peakSlip;
        return peak * share * (2 - share);
    }
    if (slip >= slidingSlip) return sliding;
    auto share = (slip - peakSlip) / (slidingSlip - peakSlip);
    return peak + (sliding - peak) * share * share * (3 - 2 * share);
}

void Wheel::Describe(TypeBuilder<Wheel>& type) {
    type.Field<&Wheel::radius>()
        .Field<&Wheel::travel>()
        .Field<&Wheel::spring>()
        .Field<&Wheel::damper>()
        .Field<&Wheel::mass>()
        .Field<&Wheel::ahead>()
        .Field<&Wheel::aside>()
        .Field<&Wheel::aheadStiffness>()
        .Field<&Wheel::asideStiffness>()
        .Field<&Wheel::gripHeight>();
}

void Wheel::OnEnable() {
    constexpr float Least = 0.01f;  // avoids divisions by 0
    radius = std::max(radius, Least);
    mass = std::max(mass, Least);
    hang = lastHang = travel;
    physics = &Physics::Current();
    physics->inside->wheels.push_back(this);
    Join();
}

void Wheel::OnDisable() {
    if (!physics) return;
    std::erase(std::exchange(physics, nullptr)->inside->wheels, this);
    Leave();
}

void Wheel::Follow() {
    if (!body || !Owner().IsBelow(body->Owner())) Join();
}

void Wheel::Leave() {
    if (body) std::erase(body->wheels, this);
    body = nullptr;
    isGrounded = false;
    load = slip = 0;
}

void Wheel::Join() {
    Leave();
    body = Owner().FindUpward<Body>();
    if (!body) return;
    auto& car = body->Owner();
    anchor = car.Rotation().Inverse() * (Owner().Position() - car.Position());
    body->wheels.push_back(this);
    body->Wake();
}

/// A wheel on the ground, during one step. Pushes are impulses: newton seconds.
struct Wheel::Rolling {
    Wheel& wheel;
    btVector3 arm;  ///< from the mass centre to the point on the ground
    btVector3 normal, ahead, side;
    btVector3 groundSpeed{0, 0, 0};  ///< velocity of the ground, which may be a moving body
    /// Masses that resist pushes in the directions `ahead` and `side`, see MassAt().
    float massAhead = 0, massAside = 0;
    /// Largest pushes that the grip allows. `mostAside` depends on the present slip; `fullAside` is its
    /// largest value at any slip.
    float mostAhead = 0, mostAside = 0, fullAside = 0;
    float pushAhead = 0, pushAside = 0;

    btVector3 SpeedOf(const btRigidBody& solid) const {
        return solid.getVelocityInLocalPoint(arm) - groundSpeed;
    }
    void Hold(btRigidBody& solid, const btVector3& up);
};

void Wheel::Step(Body& body, PhysicsWorld& world) {
    auto& solid = body.parts->solid;
    auto isTold = false;
    for (auto wheel : body.wheels) {
        // A motor keeps the body awake even in front of a wall, because the wall may give way.
        auto isPushing = wheel->motor != 0 && wheel->isGrounded;
        isTold |= isPushing || wheel->motor != wheel->stepMotor || wheel->brake != wheel->stepBrake;
        wheel->stepMotor = wheel->motor;
        wheel->stepBrake = wheel->brake;
    }
    if (body.isKinematic) return;
    if (isTold) solid.activate();
    if (!solid.isActive()) return;

    // Find the colliders near the wheels, once for all of them.
    auto& pose = solid.getWorldTransform();
    auto lower = pose.getOrigin(), upper = lower;
    for (auto wheel : body.wheels) {
        auto from = pose * (ToBullet(wheel->anchor) - body.parts->center);
        auto to = from - pose.getBasis().getColumn(1) * (wheel->travel + wheel->radius);
        lower.setMin(from), lower.setMin(to);
        upper.setMax(from), upper.setMax(to);
    }
    auto& near = FindNear(world.broadphase, lower, upper);

    static std::vector<Rolling> rolling;  // static to reuse its memory
    rolling.clear();
    for (auto wheel : body.wheels) {
        Rolling found{*wheel, {}, {}, {}, {}};
        wheel->FindGround(world, near, found);
        if (wheel->isGrounded) {
            rolling.push_back(found);
        } else {
            wheel->SpinFree();
        }
    }
    for (auto& one : rolling) solid.applyImpulse(one.normal * one.wheel.load * Length, one.arm);

    // Calculate the grip of all wheels before applying their forces: grip depends on speeds, which forces
    // change.
    for (auto& one : rolling) {
        auto& wheel = one.wheel;
        auto speed = one.SpeedOf(solid);
        auto ahead = std::abs(speed.dot(one.ahead));
        wheel.slip = std::abs(speed.dot(one.side)) / std::max(ahead, Crawling);
        auto hold = wheel.load * wheel.ground->grip * Length;
        one.mostAhead = wheel.ahead.peak * wheel.aheadStiffness * hold;
        one.fullAside = wheel.aside.peak * wheel.asideStiffness * hold;
        one.mostAside =
            ahead < Crawling ? one.fullAside : wheel.aside.At(wheel.slip) * wheel.asideStiffness * hold;
    }
    auto up = solid.getWorldTransform().getBasis().getColumn(1);
    for (int round = 0; round < Rounds; ++round) {
        for (auto& one : rolling) one.Hold(solid, up);
    }
    for (auto& one : rolling)
        one.wheel.SpinOnGround(one.SpeedOf(solid).dot(one.ahead), one.pushAhead / Length);
}

void Wheel::FindGround(PhysicsWorld& world, const std::vector<const btBroadphaseProxy*>& near,
                       Rolling& found) {
    auto& solid = body->parts->solid;
    auto& pose = solid.getWorldTransform();
    auto up = pose.getBasis().getColumn(1);
    auto from = pose * (ToBullet(anchor) - body->parts->center);
    RayWalk ray(from, from - up * (travel + radius), world.layersTouched[body->Owner().Layer()], Zones::Skip);
    ray.without = &solid;
    ray.Run(near);

    lastHang = hang;
    isGrounded = ray.collider && ray.normal.dot(up) > 0.1f;
    if (!isGrounded) {
        hang = travel;
        load = slip = 0;
        return;
    }
    if (ground.Held() != ray.collider) ground = ray.collider;
    auto point = from + (ray.to - from) * ray.share;
    contact = FromBullet(point);
    hang = std::max(0.0f, (travel + radius) * ray.share - radius);
    found.normal = ray.normal;
    found.arm = point - pose.getOrigin();
    if (auto floor = ray.collider->AttachedTo(); floor && floor->parts) {
        auto& moving = floor->parts->solid;
        found.groundSpeed = moving.getVelocityInLocalPoint(point - moving.getWorldTransform().getOrigin());
    }

    auto press = travel - hang;
    auto sinking = -found.SpeedOf(solid).dot(found.normal);
    load = std::max(0.0f, spring * press + damper * sinking);
    auto isPressedIn = press >= travel && sinking > 0;
    if (isPressedIn) load = std::max(load, MassAt(solid, found.arm, found.normal) * sinking / Length * 0.5f);

    auto turn = steering * DegreesToRadians;
    auto heading = pose.getBasis() * btVector3(std::sin(turn), 0, std::cos(turn));
    found.ahead = (heading - found.normal * heading.dot(found.normal)).normalized();
    found.side = found.normal.cross(found.ahead);
    found.massAhead = MassAt(solid, found.arm, found.ahead);
    found.massAside = MassAt(solid, found.arm, found.side);
}

void Wheel::Rolling::Hold(btRigidBody& solid, const btVector3& up) {
    auto at = arm - up * (arm.dot(up) * wheel.gripHeight);
    auto before = pushAside;
    pushAside = std::clamp(pushAside - SpeedOf(solid).dot(side) * massAside, -mostAside, mostAside);
    solid.applyImpulse(side * (pushAside - before), at);

    // The tyre's grip is limited: the more of it the sideways force uses, the less is left for motor and
    // brake.
    before = pushAhead;
    auto drive = wheel.motor / wheel.radius * Length, hold = std::abs(wheel.brake) / wheel.radius * Length;
    auto toStop = pushAhead - SpeedOf(solid).dot(ahead) * massAhead;
    auto used = fullAside > 0 ? pushAside / fullAside : 0;
    auto left = mostAhead * std::sqrt(std::max(0.1f, 1 - used * used));
    pushAhead = std::clamp(std::clamp(toStop, drive - hold, drive + hold), -left, left);
    solid.applyImpulse(ahead * (pushAhead - before), at);
}

void Wheel::SpinFree() {
    auto inertia = 0.5f * mass * radius * radius;
    spin += motor / inertia * Length;
    auto held = std::abs(brake) / inertia * Length;
    spin = std::abs(spin) < held ? 0 : spin - std::copysign(held, spin);
    spin = std::clamp(spin, -FastestSpin, FastestSpin);
    Turn();
}

void Wheel::SpinOnGround(float speed, float force) {
    auto rolling = speed / radius;
    auto inertia = 0.5f * mass * radius * radius;
    auto excess = motor - force * radius;
    auto isSpinning =
        std::abs(motor) > brake && excess * motor > 0 && std::abs(excess) > 0.05f * std::abs(motor) + brake;
    auto isLocked = brake > std::abs(force * radius) * 1.2f && std::abs(speed) > 0.5f;
    if (isSpinning) {
        spin = std::clamp(spin + excess / inertia * Length, rolling - MostWheelspin, rolling + MostWheelspin);
    } else {
        spin = isLocked ? 0 : rolling;
    }
    Turn();
}

void Wheel::Turn() {
    constexpr float Round = 2 * Pi;
    lastAngle = angle;
    angle += spin * Length;
    if (std::abs(angle) > Round) {
        auto back = std::copysign(Round, angle);
        angle -= back;
        lastAngle -= back;
    }
}

Wheel::Shown Wheel::Look() const {
    auto share = body && body->physics && body->isSmooth ? body->physics->inside->stepShare : 1;
    auto mix = [&](float from, float to) { return from + (to - from) * share; };
    auto held = body ? body->Owner().Rotation() : Owner().Rotation();
    auto hub = body ? body->Owner().Position() + held * anchor : Owner().Position();
    return {hub - held * Vector3{0, mix(lastHang, hang), 0},
            held * Quaternion::AngleAxis(steering, {0, 1, 0}) *
                Quaternion::AngleAxis(mix(lastAngle, angle) / DegreesToRadians, {1, 0, 0})};
}

void RegisterWheel(TypeRegistry& types) {
    types.Add<Grip>("Platform.Grip");
    AddComponent<Wheel>(types, "Platform.Wheel");
}

}  // namespace platform
