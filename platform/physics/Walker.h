#pragma once

#include "platform/physics/Collider.h"

class btVector3;

namespace platform {

class Walker;

/// A collider that a walker ran into, or the ground on which it landed.
struct Bump {
    Walker& walker;
    Collider& other;
    Vector3 point, normal;  ///< the normal points to the walker
    Vector3 direction;      ///< in which the walker was moving
};

/// Interface for components on the object of a Walker. Walker::Move() calls it for everything that stopped
/// the walker. If the horizontal distance is more than 0.2 m, Move() divides the movement into equal parts,
/// and reports only what stopped the walker in the last part.
class WalkerListener {
public:
    virtual ~WalkerListener() = default;
    virtual void OnBump(const Bump& bump) = 0;
};

/// Moves the player on foot: a capsule that stands on its object's position. Call Move() in each frame. The
/// walker slides along walls and climbs steps. It is a collider that never belongs to a Body, even if a
/// parent of its object has one. Bodies that run into it push it according to its mass. It pushes no bodies
/// itself, but a WalkerListener can do so.
class Walker : public Collider {
public:
    Walker();
    ~Walker() override;
    static void Describe(TypeBuilder<Walker>& type);

    float mass = 70;          ///< kilograms
    float stepHeight = 0.3f;  ///< metres; the highest step that the walker can climb
    float steepest = 45;      ///< degrees; on steeper slopes it can't stand

    /// Moves the walker by so many metres. Returns whether it then stands on something. This is only checked
    /// if `by` leads downwards; otherwise the result is false.
    bool Move(const Vector3& by);
    bool IsGrounded() const { return isGrounded; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class Physics;
    struct Mover;

    Body* FindBody() const override { return nullptr; }
    std::unique_ptr<btCollisionObject> MakeAlone() override;
    void Follow() override;
    void MovePart(const Vector3& by, bool isLast);
    void PutAt(const btVector3& middle);  ///< moves the walker so that its capsule has this middle
    float Height() const { return size.y * shapedScale.y; }
    void BeginStep();
    void EndStep();

    bool isGrounded = false;
};

}  // namespace platform
