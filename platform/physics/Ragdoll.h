#pragma once

#include <vector>

#include "platform/physics/Body.h"

class btTransform;
class btTypedConstraint;

namespace platform {

/// Lets a figure fall. Its bones are objects below this one, found by their names: hips, spine and head; arm,
/// forearm, thigh and shin, each with "_l" and "_r"; hand and foot say where those end. Other bones follow
/// the ones above them. When this is created, the figure stands upright and looks along its forward axis:
/// what its joints allow counts from there.
class Ragdoll : public Component {
public:
    Ragdoll();
    ~Ragdoll() override;
    static void Describe(TypeBuilder<Ragdoll>&) {}

    /// From the pose that its bones have now; whoever moves them must stop.
    void Fall(const Vector3& velocity);
    void Stand();  ///< leaves its bones to others again, where they are
    bool IsFallen() const { return isFallen; }
    bool IsSlowerThan(float speed) const;  ///< each part of it; m/s
    /// Its parts, once it has fallen; hips first.
    const std::vector<Ref<Body>>& Bodies() const { return bodies; }

    void OnCreate() override;
    void OnDisable() override;

private:
    friend class Physics;
    struct Bone;

    void Measure();
    void MakeBodies();
    void Join();
    void Unjoin();  ///< undoes that
    void Rest();
    btTransform CenterAtRest(size_t bone) const;

    std::vector<Bone> bones;
    std::vector<Ref<Body>> bodies;  ///< of the bones, in their order
    std::vector<std::unique_ptr<btTypedConstraint>> joints;
    bool isFallen = false;
    int calmSteps = 0;
    int family = 0;
};

}  // namespace platform
