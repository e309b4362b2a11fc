#pragma once

#include "platform/physics/Body.h"

struct btBroadphaseProxy;

namespace platform {

/// How much of its load a tyre can hold, over how much it slips: up to a peak, then down to plain sliding.
struct Grip {
    float peakSlip = 0.2f, peak = 1, slidingSlip = 0.5f, sliding = 0.75f;

    static void Describe(TypeBuilder<Grip>& type);
    float At(float slip) const;
};

/// A ray, a spring and two curves of grip over slip, below a Body. Where its object is when it becomes
/// active, the hub is when the spring is pressed in fully; it hangs below that, along the body's down. Motor,
/// brake and steering hold until they are set again: do it in a step callback.
class Wheel : public Component {
public:
    static void Describe(TypeBuilder<Wheel>& type);

    float radius = 0.35f, travel = 0.25f;  ///< metres
    float spring = 35000, damper = 4500;   ///< N/m, Ns/m
    float mass = 20;                       ///< kilograms: how quickly it spins up
    Grip ahead{0.4f, 1, 0.8f, 0.75f}, aside{0.2f, 1, 0.5f, 0.75f};
    float aheadStiffness = 1, asideStiffness = 1;  ///< times the curves
    /// Where sideways grip acts, from the ground (0) up to the mass centre (1). On the ground a car rolls
    /// over in a slalom.
    float gripHeight = 0.7f;

    float motor = 0, brake = 0;  ///< Nm
    float steering = 0;          ///< degrees, to the right

    bool IsGrounded() const { return isGrounded; }
    Collider* Ground() const { return isGrounded ? ground.Get() : nullptr; }
    float Load() const { return load; }  ///< N
    Vector3 Contact() const { return contact; }

    struct Shown {
        Vector3 position;
        Quaternion rotation;
    };
    Shown Look() const;  ///< in the world, for this frame: steered, turned and sprung

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Physics;
    friend class Body;
    friend class Collider;

    void Follow();  ///< its object, when that has left the body or come below one
    void Join();    ///< the nearest body
    void Leave();
    static void Step(Body& body, struct PhysicsWorld& world);
    struct Rolling;  ///< one wheel within a step
    void FindGround(struct PhysicsWorld& world, const std::vector<const btBroadphaseProxy*>& near,
                    Rolling& rolling);
    void SpinFree();
    void SpinOnGround(float speed, float force);
    void Turn();

    Physics* physics = nullptr;  ///< while it is active
    Ref<Body> body;
    Vector3 anchor;  ///< in the space of the body's object, in metres
    bool isGrounded = false;
    Ref<Collider> ground;
    Vector3 contact;
    float hang = 0, lastHang = 0;    ///< metres below its object
    float angle = 0, lastAngle = 0;  ///< radians
    float load = 0, spin = 0, slip = 0;
    float stepMotor = 0, stepBrake = 0;  ///< with which the last step ran
};

}  // namespace platform
