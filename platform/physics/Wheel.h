#pragma once

#include "platform/physics/Body.h"

struct btBroadphaseProxy;

namespace platform {

/// Grip of a tyre, as a share of its load, depending on its slip: the sideways speed divided by the speed
/// ahead. The grip rises to `peak` at `peakSlip`, then falls to `sliding` at `slidingSlip`, and stays the
/// same beyond.
struct Grip {
    float peakSlip = 0.2f, peak = 1, slidingSlip = 0.5f, sliding = 0.75f;

    static void Describe(TypeBuilder<Grip>& type);
    float At(float slip) const;
};

/// A wheel of a vehicle. It carries the nearest Body on its object or a parent: a ray finds the ground, a
/// spring holds the body up, and the tyre's grip drives, brakes and steers it. Place the wheel's object where
/// the hub is when the spring is fully compressed. From there the wheel hangs down by up to `travel`. The
/// motor, brake and steering keep their values until they are changed. Change them in OnStep(), which runs
/// before each physics step.
class Wheel : public Component {
public:
    static void Describe(TypeBuilder<Wheel>& type);

    float radius = 0.35f, travel = 0.25f;  ///< metres; `travel`: how far the spring can move
    float spring = 35000, damper = 4500;   ///< stiffness in N/m, and damping in Ns/m
    float mass = 20;                       ///< kilograms; a heavier wheel spins up more slowly
    /// Grip along the wheel's direction, and sideways. Of `ahead`, only the peak has an effect.
    Grip ahead{0.4f, 1, 0.8f, 0.75f}, aside{0.2f, 1, 0.5f, 0.75f};
    float aheadStiffness = 1, asideStiffness = 1;  ///< factors for these two curves
    /// Height at which the tyre's forces act on the body, from the ground (0) to the mass centre (1). With 0,
    /// a car rolls over in a slalom.
    float gripHeight = 0.7f;

    float motor = 0, brake = 0;  ///< torques in Nm; with a negative `motor`, the wheel drives backwards
    float steering = 0;          ///< degrees, to the right

    bool IsGrounded() const { return isGrounded; }
    /// What the wheel stands on; null in the air.
    Collider* Ground() const { return isGrounded ? ground.Get() : nullptr; }
    float Load() const { return load; }          ///< force on the ground; N
    Vector3 Contact() const { return contact; }  ///< where it touches the ground

    /// A pose at which to draw the wheel.
    struct Shown {
        Vector3 position;
        Quaternion rotation;
    };
    /// The wheel's pose in the world in this frame, as steering, rolling and suspension have moved it.
    Shown Look() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Physics;
    friend class Body;
    friend class Collider;

    /// Calls Join() if the wheel has no body, or if its object was moved out from under the body's object.
    void Follow();
    void Join();  ///< attaches the wheel to the nearest Body on its object or a parent
    void Leave();
    /// Simulates all wheels of a body for one physics step.
    static void Step(Body& body, struct PhysicsWorld& world);
    struct Rolling;  ///< a wheel on the ground during one step
    void FindGround(struct PhysicsWorld& world, const std::vector<const btBroadphaseProxy*>& near,
                    Rolling& rolling);
    void SpinFree();
    void SpinOnGround(float speed, float force);
    void Turn();

    Physics* physics = nullptr;  ///< null while inactive
    Ref<Body> body;
    /// Position of the wheel's object when it joined the body: in metres, in the space of the body's object.
    Vector3 anchor;
    bool isGrounded = false;
    Ref<Collider> ground;
    Vector3 contact;
    /// Metres from the wheel's object down to the hub, after the last step and after the one before.
    float hang = 0, lastHang = 0;
    /// Radians that the wheel has rolled, after the last step and after the one before.
    float angle = 0, lastAngle = 0;
    /// `load` in newtons, `spin` in radians per second, and `slip`, the sideways speed as a share of the
    /// speed ahead.
    float load = 0, spin = 0, slip = 0;
    /// Values of `motor` and `brake` in the last step. If they have changed since, a sleeping body wakes up.
    float stepMotor = 0, stepBrake = 0;
};

}  // namespace platform
