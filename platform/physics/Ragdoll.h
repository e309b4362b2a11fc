#pragma once

#include <vector>

#include "platform/physics/Body.h"

class btTransform;
class btTypedConstraint;

namespace platform {

/// Lets a person fall limply: physics moves the limbs. The bones are objects below this component's object,
/// found by their names: "hips", "spine" and "head"; "arm", "forearm", "thigh" and "shin", each with "_l" and
/// "_r". Forearms end at "hand_l" and "hand_r", shins at "foot_l" and "foot_r". Other bones move along with
/// their parents. When the component is created, the figure must stand upright and face along its forward
/// axis: the limits of the joints are measured from this pose.
class Ragdoll : public Component {
public:
    Ragdoll();
    ~Ragdoll() override;
    static void Describe(TypeBuilder<Ragdoll>&) {}

    /// Lets the figure fall from its present pose, with a velocity in m/s. Other code must not move the bones
    /// until Stand() is called.
    void Fall(const Vector3& velocity);
    void Stand();  ///< ends the fall; the bones stay as they are, and other code may move them again
    bool IsFallen() const { return isFallen; }
    bool IsSlowerThan(float speed) const;  ///< whether every limb moves slower than this; m/s
    /// The bodies of the bones, hips first. Empty before the first fall.
    const std::vector<Ref<Body>>& Bodies() const { return bodies; }

    void OnCreate() override;
    void OnDisable() override;

private:
    friend class Physics;
    struct Bone;

    /// Finds the bones and notes their poses.
    void Measure();
    void MakeBodies();
    void Join();    ///< connects the bodies with joints
    void Unjoin();  ///< removes the joints
    /// Called after each step; moves limbs back that have entered the ground or a wall in this step. Once
    /// the middle of a limb is behind a mesh, Bullet pushes the limb out on the wrong side.
    void StayOutside();
    /// Called after each step; puts the limbs to sleep when they have hardly moved for a second.
    void Rest();
    /// The pose of a bone's mass centre when the figure stood, in the figure's space.
    btTransform CenterAtRest(size_t bone) const;

    std::vector<Bone> bones;
    std::vector<Ref<Body>> bodies;  ///< of the bones, in the same order
    std::vector<std::unique_ptr<btTypedConstraint>> joints;
    bool isFallen = false;
    int calmSteps = 0;  ///< number of successive steps in which all limbs were slow
    int family = 0;     ///< number shared by its bodies, so that they don't collide with each other
};

}  // namespace platform
