#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Math.h"
#include "platform/scene/Component.h"

namespace platform {

class Scene;
class SceneObject;
class World;

/// The children of one parent, or the root objects of a scene, in order. Remove() leaves a gap that the next
/// All() closes, so removing many objects takes only linear time.
class Siblings {
public:
    std::span<SceneObject* const> All() const {
        if (hasGaps) CloseGaps();
        return objects;
    }
    void Add(SceneObject& object);
    void Remove(const SceneObject& object);
    void Move(SceneObject& object, int place);  ///< `place` is clamped to the valid range
    std::vector<SceneObject*> TakeAll();        ///< removes and returns all

private:
    void CloseGaps() const;
    void Number() const;
    mutable std::vector<SceneObject*> objects;
    mutable bool hasGaps = false;
};

/// Base class of listeners that are notified when the world pose of an object may have changed, also because
/// a parent has moved. After a notification, there is no other until somebody has read the new pose with
/// ToWorld() or PoseVersion(). Add a watcher with SceneObject::Watch(), and call Unwatch() before the
/// watcher is destroyed.
class PoseWatcher {
public:
    virtual void OnPoseChange() = 0;

protected:
    ~PoseWatcher() = default;

private:
    friend class SceneObject;
    PoseWatcher* next = nullptr;  ///< the next watcher of the same object
};

/// An object in a scene: it has a name, a pose, children, and components that give it behaviour. Create it
/// with World::Create(), World::Copy(), or by loading a scene. The scene owns it; keep references to it
/// in a Ref or WeakRef.
class SceneObject final : public Object {
public:
    ~SceneObject() override;

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    const std::string& Tag() const { return tag; }
    void SetTag(std::string value) { tag = std::move(value); }
    int Layer() const { return layer; }  ///< 0 to 31, see Layers
    void SetLayer(int value);            ///< throws ArgumentOutOfRangeError for other numbers

    bool IsActiveSelf() const { return isActiveSelf; }
    bool IsActive() const { return isActive; }  ///< whether it and all its parents are active
    void SetActive(bool active);

    /// True from the start of its destruction, also in OnDestroy().
    bool IsEnding() const { return isEnding; }
    Scene* InScene() const { return scene; }  ///< null once it is destroyed
    platform::World& World() const { return world; }
    /// Moves this object to World::KeptScene(), as a root object, so that it stays when other scenes are
    /// loaded.
    void KeepThroughLoads();

    // Parent, children and siblings
    SceneObject* Parent() const { return parent; }
    /// Makes this object the last child of `value`, or a root object if that is null. With `keepWorldPose` it
    /// stays where it is in the world; otherwise it keeps its pose relative to the parent. Throws
    /// ArgumentError if the new parent is this object or below it.
    void SetParent(SceneObject* value, bool keepWorldPose = true);
    std::span<SceneObject* const> Children() const { return children.All(); }
    int PlaceAmongSiblings() const;
    void SetPlaceAmongSiblings(int place);  ///< `place` is clamped to the valid range
    SceneObject& Root();
    bool IsBelow(const SceneObject& other) const;  ///< also true if `other` is this object
    /// `path` is a name, or several joined by "/". Also finds inactive objects. Null if there is none.
    SceneObject* FindChild(std::string_view path) const;

    // Pose: functions with "Local" are relative to the parent, the others to the world
    const Vector3& LocalPosition() const { return position; }
    const Quaternion& LocalRotation() const { return rotation; }
    Vector3 LocalEuler() const { return rotation.ToEuler(); }
    const Vector3& LocalScale() const { return scale; }
    void SetLocalPosition(const Vector3& value);
    void SetLocalRotation(const Quaternion& value);
    void SetLocalEuler(const Vector3& degrees) { SetLocalRotation(Quaternion::FromEuler(degrees)); }
    void SetLocalScale(const Vector3& value);
    Vector3 Position() const;
    Quaternion Rotation() const;
    /// Only approximate if a parent's x, y and z scales differ and this object is turned relative to it.
    Vector3 Scale() const;
    void SetPosition(const Vector3& value);
    void SetRotation(const Quaternion& value);
    const Matrix4& ToWorld() const;
    uint32_t PoseVersion() const;  ///< increases when the pose in the world may have changed
    void Watch(PoseWatcher& watcher);
    void Unwatch(PoseWatcher& watcher);

    // Components, in the order in which they were added
    template <class T>
    T* Add();
    Component* Add(const Type& type);  ///< throws NotSupportedError if it is no registered component class
    std::span<const Ref<Component>> Components() const { return components; }
    /// Increases when a component is added or removed.
    uint32_t ComponentsVersion() const { return componentsVersion; }

    /// The first component of a class or interface, also of a derived class. Null if there is none.
    template <class T>
    T* Find() const;
    template <class T>
    std::vector<T*> FindAll() const;
    template <class T>
    T* FindUpward() const;  ///< searches this object, then its parents
    template <class T>
    T* FindBelow(bool withInactive = false) const;  ///< searches this object, then all below it, depth first
    template <class T>
    std::vector<T*> FindAllBelow(bool withInactive = false) const;

    void Destroy();  ///< also destroys all objects below it, at the end of the frame
    void DestroyAfter(float seconds);
    void DestroyNow();

private:
    friend class platform::World;
    friend class Component;
    friend class Destruction;
    friend class ObjectCopier;
    friend class SceneReader;
    friend class Siblings;

    SceneObject(platform::World& world, std::string name);
    void Attach(Ref<Component> component, const ComponentClass& kind);  ///< without calling OnCreate()
    void MoveTo(SceneObject* newParent, Scene& newScene);
    Siblings& AmongSiblings() const;
    void MoveToScene(Scene& value);
    void UpdateActivity();
    void SpreadActivity();
    void PoseChanged();
    void NotifyMoved(Movement movement);
    void SetMoveListener(Component* value, const Component* before);

    /// Visits this object and all below it, parents before their children, until the visitor returns true.
    template <class Visitor>
    bool Visit(bool withInactive, Visitor&& visitor) const {
        if (!withInactive && !isActive) return false;
        if (visitor(*this)) return true;
        for (auto child : children.All()) {
            if (child->Visit(withInactive, visitor)) return true;
        }
        return false;
    }

    // The members that are read for every bone in every frame come first, to be close in memory.

    /// Whether `toWorld` is up to date. If it isn't, the matrices of all objects below this one are out of
    /// date, too, so PoseChanged() needn't visit them.
    mutable bool isPoseCurrent = false;
    mutable uint32_t poseVersion = 1;
    SceneObject* parent = nullptr;
    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1, 1, 1};
    PoseWatcher* poseWatchers = nullptr;
    Siblings children;
    mutable Matrix4 toWorld;

    platform::World& world;
    Scene* scene = nullptr;
    std::string name;
    std::string tag;
    int layer = 0;
    bool isActiveSelf = true;
    bool isActive = false;
    bool isEnding = false;

    uint32_t siblingIndex = 0;
    std::vector<Ref<Component>> components;
    uint32_t componentsVersion = 1;
    Component* moveListener = nullptr;  ///< the component whose OnMoved() is called for this object, or null
};

template <class T>
T* SceneObject::Add() {
    auto component = new T();
    Attach(component, ComponentClass::Of<T>());
    component->UpdateActivity();
    return component;
}

template <class T>
T* SceneObject::Find() const {
    for (auto& component : components) {
        if (auto found = dynamic_cast<T*>(component.Held())) return found;
    }
    return nullptr;
}

template <class T>
std::vector<T*> SceneObject::FindAll() const {
    std::vector<T*> all;
    for (auto& component : components) {
        if (auto found = dynamic_cast<T*>(component.Held())) all.push_back(found);
    }
    return all;
}

template <class T>
T* SceneObject::FindUpward() const {
    for (auto object = this; object; object = object->parent) {
        if (auto found = object->Find<T>()) return found;
    }
    return nullptr;
}

template <class T>
T* SceneObject::FindBelow(bool withInactive) const {
    T* found = nullptr;
    Visit(withInactive, [&](const SceneObject& object) { return (found = object.Find<T>()) != nullptr; });
    return found;
}

template <class T>
std::vector<T*> SceneObject::FindAllBelow(bool withInactive) const {
    std::vector<T*> all;
    Visit(withInactive, [&](const SceneObject& object) {
        for (auto& component : object.components) {
            if (auto found = dynamic_cast<T*>(component.Held())) all.push_back(found);
        }
        return false;
    });
    return all;
}

template <class T>
T* Component::Find() const {
    return owner->Find<T>();
}

}  // namespace platform
