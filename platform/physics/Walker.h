#pragma once

#include "platform/physics/Collider.h"

class btVector3;

namespace platform {

class Walker;

/// What a walker ran into.
struct Bump {
    Walker& walker;
    Collider& other;
    Vector3 point, normal;  ///< the normal points to the walker
    Vector3 direction;      ///< in which it was moving
};

/// For components beside a Walker.
class WalkerListener {
public:
    virtual ~WalkerListener() = default;
    virtual void OnBump(const Bump& bump) = 0;
};

/// The player's capsule, from its object's feet up. Moved by hand, it slides along walls and climbs steps. It
/// is a collider of its own, whatever body is around it. Bodies that run into it push it as if it weighed its
/// mass; to push them is up to a WalkerListener.
class Walker : public Collider {
public:
    Walker();
    ~Walker() override;
    static void Describe(TypeBuilder<Walker>& type);

    float mass = 70;
    float stepHeight = 0.3f;
    float steepest = 45;  ///< degrees of a slope that it can stand on

    bool Move(const Vector3& by);  ///< metres; true when it stands on something then
    bool IsGrounded() const { return isGrounded; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Physics;
    struct Mover;

    Body* FindBody() const override { return nullptr; }
    std::unique_ptr<btCollisionObject> MakeAlone() override;
    void Follow() override;
    void PutAt(const btVector3& middle);
    float Height() const { return size.y * shapedScale.y; }
    void BeginStep();
    void EndStep();

    bool isGrounded = false;
};

}  // namespace platform
