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

/// Corners of a box along the axes of the world.
struct Extent {
    Vector3 lower, upper;
    Vector3 Center() const { return (lower + upper) * 0.5f; }
    Vector3 Size() const { return upper - lower; }
};

/// The components of an object that hear of touches, found again only when its components have changed.
class TouchListeners {
public:
    const std::vector<std::pair<Component*, TouchListener*>>& On(const SceneObject& object);

private:
    std::vector<std::pair<Component*, TouchListener*>> found;
    uint32_t version = 0;
};

/// A solid shape, or a zone that only notices. It belongs to the nearest Body upward; without one it stands
/// still, though its object may be moved. A mesh below a Body counts as its convex hull. Call Reshape() after
/// changing a field of an active one, or its object's layer.
class Collider : public Component, private PoseWatcher {
public:
    Collider();
    ~Collider() override;
    static void Describe(TypeBuilder<Collider>& type);

    Form form = Form::Box;
    Vector3 center, size{1, 1, 1};  ///< outer measures: a ball's in x, a capsule's in x and, standing, in y
    std::shared_ptr<const Mesh> mesh;  ///< for the form Mesh; without one, what its object shows
    bool isZone = false;
    float grip = 1;       ///< asphalt is 1, ice 0.1
    std::string surface;  ///< what it is made of, for sounds and effects

    void Reshape();
    Body* AttachedTo() const { return body; }  ///< none while it is not active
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
    friend class Notes;
    static constexpr float Friction = 0.8f;  ///< on asphalt, of each side

    virtual Body* FindBody() const;                          ///< that it belongs to
    virtual std::unique_ptr<btCollisionObject> MakeAlone();  ///< what it is in Bullet's world without a body
    virtual void Follow();                                   ///< its object, when somebody else moved that
    void Attach();
    void Detach();
    void OnPoseChange() override;
    void Place();  ///< what it is alone where its object is
    btTransform PoseIn(const Body& body) const;
    Vector3 ScaledCenter() const { return center * shapedScale; }
    btCollisionObject* InWorld() const;  ///< by itself, or as its body

    Physics* physics = nullptr;  ///< while it is active
    Body* body = nullptr;
    std::unique_ptr<btCollisionShape> shape;
    std::unique_ptr<btCollisionObject> alone;  ///< in Bullet's world, when it belongs to no body
    Vector3 shapedScale;                       ///< of its object, when the shape was made
    uint32_t number;                           ///< in the order of creation
    uint32_t life = 0;                         ///< another one each time it becomes active
    uint32_t notedAt = ~0u;                    ///< among the moved ones
    bool hasIgnored = false;
    TouchListeners listeners;
};

}  // namespace platform
