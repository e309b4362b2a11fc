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

/// Objects below the same parent, in order. Removing leaves a gap that closes at the next look, so removing
/// many costs no more than one walk.
class Siblings {
public:
    std::span<SceneObject* const> All() const {
        if (hasGaps) CloseGaps();
        return objects;
    }
    void Add(SceneObject& object);
    void Remove(const SceneObject& object);
    void Move(SceneObject& object, int place);  ///< clamped to the ends
    std::vector<SceneObject*> TakeAll();

private:
    void CloseGaps() const;
    void Number() const;
    mutable std::vector<SceneObject*> objects;
    mutable bool hasGaps = false;
};

/// Told when the pose in the world of the object that it watches may have changed: once, until somebody has
/// looked at the new pose.
class PoseWatcher {
public:
    virtual void OnPoseChange() = 0;

protected:
    ~PoseWatcher() = default;

private:
    friend class SceneObject;
    PoseWatcher* next = nullptr;  ///< of the same object
};

/// A thing in a scene: a name, a place among others, and components that give it behaviour. Its scene owns
/// it; refer to it with Ref. Made by World::Create(), by copying, or by loading a scene.
class SceneObject final : public Object {
public:
    ~SceneObject() override;

    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    const std::string& Tag() const { return tag; }
    void SetTag(std::string value) { tag = std::move(value); }
    int Layer() const { return layer; }  ///< 0 to 31, see Layers
    void SetLayer(int value);            ///< throws ArgumentOutOfRangeError for another

    bool IsActiveSelf() const { return isActiveSelf; }
    bool IsActive() const { return isActive; }  ///< with everything above it
    void SetActive(bool active);

    bool IsEnding() const { return isEnding; }  ///< its last callbacks run, or have run
    Scene* InScene() const { return scene; }    ///< none once it is destroyed
    platform::World& World() const { return world; }
    void KeepThroughLoads();  ///< moves it, as a root, to the scene that no load removes

    // Hierarchy
    SceneObject* Parent() const { return parent; }
    /// Last among the new siblings; none makes it a root. Throws ArgumentError for a parent below itself.
    void SetParent(SceneObject* value, bool keepWorldPose = true);
    std::span<SceneObject* const> Children() const { return children.All(); }
    int PlaceAmongSiblings() const;
    void SetPlaceAmongSiblings(int place);  ///< clamped to the ends
    SceneObject& Root();
    bool IsBelow(const SceneObject& other) const;         ///< or the same
    SceneObject* FindChild(std::string_view path) const;  ///< names joined by "/"; inactive ones count

    // Pose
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
    Vector3 Scale() const;  ///< exact while no scaled parent is turned
    void SetPosition(const Vector3& value);
    void SetRotation(const Quaternion& value);
    const Matrix4& ToWorld() const;
    uint32_t PoseVersion() const;  ///< changes whenever the pose in the world may have
    void Watch(PoseWatcher& watcher);
    void Unwatch(PoseWatcher& watcher);

    // Components, in the order in which they were added
    template <class T>
    T* Add();
    Component* Add(const Type& type);  ///< throws NotSupportedError for what is no registered component
    std::span<const Ref<Component>> Components() const { return components; }
    uint32_t ComponentsVersion() const { return componentsVersion; }  ///< changes with what there is

    /// By class or interface, derived ones included; the first one or none.
    template <class T>
    T* Find() const;
    template <class T>
    std::vector<T*> FindAll() const;
    template <class T>
    T* FindUpward() const;  ///< the nearest, this object first
    template <class T>
    T* FindBelow(bool withInactive = false) const;  ///< this object first, then in hierarchy order
    template <class T>
    std::vector<T*> FindAllBelow(bool withInactive = false) const;

    void Destroy();  ///< with everything below it, at the end of the frame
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
    void Attach(Ref<Component> component, const ComponentClass& kind);  ///< not yet created
    void MoveTo(SceneObject* newParent, Scene& newScene);
    Siblings& AmongSiblings() const;
    void MoveToScene(Scene& value);
    void SettleActivity();
    void SpreadActivity();
    void PoseChanged();
    void TellMoved(Movement movement);
    void SetMoveListener(Component* value, const Component* before);

    /// Visits this object and those below it in hierarchy order until the visitor returns true.
    template <class Visitor>
    bool Visit(bool withInactive, Visitor&& visitor) const {
        if (!withInactive && !isActive) return false;
        if (visitor(*this)) return true;
        for (auto child : children.All()) {
            if (child->Visit(withInactive, visitor)) return true;
        }
        return false;
    }

    // First what is looked at for every bone in every frame.
    // A current pose means that those above are current too, so a change has to mark only current ones.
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
    bool isEnding = false;  ///< its last callbacks run

    uint32_t siblingIndex = 0;
    std::vector<Ref<Component>> components;
    uint32_t componentsVersion = 1;
    Component* moveListener = nullptr;  ///< the nearest one here or above that overrides OnMoved()
};

template <class T>
T* SceneObject::Add() {
    auto component = new T();
    Attach(component, ComponentClass::Of<T>());
    component->Settle();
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
