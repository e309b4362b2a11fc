#pragma once

#include <memory>
#include <string>

#include "platform/render/Mesh.h"
#include "platform/scene/SceneObject.h"

class btCollisionObject;
class btCollisionShape;
class btTransform;

namespace platform {

class Body;
class Physics;
class TouchListener;

enum class Form { Box, Ball, Capsule, Mesh };
void DescribeType(TypeBuilder<Form>& type);

/// A box in the world whose edges are parallel to the axes.
struct Extent {
    Vector3 lower, upper;
    Vector3 Center() const { return (lower + upper) * 0.5f; }
    Vector3 Size() const { return upper - lower; }
};

/// Finds the components of an object that are TouchListeners. It searches again only when the object's
/// components have changed.
class TouchListeners {
public:
    const std::vector<std::pair<Component*, TouchListener*>>& On(const SceneObject& object);

private:
    std::vector<std::pair<Component*, TouchListener*>> found;
    uint32_t version = 0;
};

/// A solid shape, or a zone that only reports what is inside. It belongs to the nearest Body on its object or
/// above. Without a Body it is static, though its object may be moved. A solid mesh that belongs to a Body is
/// replaced with its convex hull. Call Reshape() after changing a field of an active collider, or its
/// object's layer.
class Collider : public Component, private PoseWatcher {
public:
    Collider();
    ~Collider() override;
    static void Describe(TypeBuilder<Collider>& type);

    Form form = Form::Box;
    /// Metres, scaled with the object. A ball's diameter is the largest number in `size`. A capsule stands
    /// upright: its diameter is the larger of x and z, and y is its whole height.
    Vector3 center, size{1, 1, 1};
    std::shared_ptr<const Mesh> mesh;  ///< for Form::Mesh; if null, the mesh that its object shows
    bool isZone = false;               ///< reports what enters it, but isn't solid
    float grip = 1;                    ///< friction: asphalt is 1, ice 0.1
    std::string surface;               ///< name of the material, for sounds and effects, for example "Metal"

    void Reshape();
    Body* AttachedTo() const { return body; }  ///< null for static and inactive colliders
    Extent WorldExtent() const;

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    friend class Body;
    friend class Physics;
    friend class Ragdoll;
    friend class Touches;
    friend struct PhysicsWorld;
    template <class T>
    friend class ChangeList;
    /// Friction coefficient for a grip of 1. Bullet multiplies the coefficients of two colliders that touch.
    static constexpr float Friction = 0.8f;

    /// The nearest active body on its object or above, or null.
    virtual Body* FindBody() const;
    virtual std::unique_ptr<btCollisionObject> MakeAlone();  ///< creates the collider's own Bullet object
    /// Takes over the pose of its object after other code has changed it.
    virtual void Follow();
    void Attach();
    void Detach();
    void OnPoseChange() override;
    void Place();  ///< moves the collider's own Bullet object to the pose of its scene object
    btTransform PoseIn(const Body& body) const;
    Vector3 ScaledCenter() const { return center * shapedScale; }
    /// The Bullet object that contains this collider: its own or that of its body. Null if there is none.
    btCollisionObject* InWorld() const;

    Physics* physics = nullptr;  ///< null while inactive
    Body* body = nullptr;
    std::unique_ptr<btCollisionShape> shape;
    /// The collider's own Bullet object. Null for a solid collider of a body: it is a part of the body's
    /// Bullet object.
    std::unique_ptr<btCollisionObject> alone;
    Vector3 shapedScale;  ///< the object's scale when the shape was made
    uint32_t number;      ///< unique, in the order of creation
    /// A new number each time the collider becomes active. Touches with an earlier number have ended.
    uint32_t activation = 0;
    uint32_t changeIndex = ~0u;  ///< index in PhysicsWorld::movedColliders or movedZones; ~0 if in neither
    bool hasIgnored = false;     ///< whether Physics::Ignore() was ever called for this collider
    TouchListeners listeners;
};

}  // namespace platform
