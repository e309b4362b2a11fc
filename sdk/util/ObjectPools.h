#pragma once

// Pools reuse objects that are expensive to create. The elements of a pool are handles that can be copied: a
// Ref for a scene object or component, or a std::shared_ptr. A Ref also tells whether its object still
// exists.
//
//     ObjectPool<Ref<SceneObject>> pool([] { return MakeSpark(); }, [](auto& spark) { spark->Destroy(); });
//     auto spark = pool.Get();
//     pool.Release(spark);

#include <algorithm>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/core/Errors.h"
#include "platform/core/Text.h"
#include "platform/core/TypeOf.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/World.h"
#include "sdk/json/Exceptions.h"

namespace Veltrane {

template <class T>
class IObjectPool {
public:
    virtual ~IObjectPool() = default;
    /// Number of created elements that the pool hasn't destroyed. Clear() sets it to 0, even if elements are
    /// still in use.
    virtual int32_t Count() const = 0;
    /// Number of elements in use, calculated as Count() - Inactive(). So it is too low if Clear() was called
    /// while elements were in use.
    virtual int32_t Active() const = 0;
    virtual int32_t Inactive() const = 0;
    /// When so many elements are inactive, Release() destroys further ones. 0 means no limit.
    virtual uint32_t MaximumInactiveElements() const = 0;
    virtual void SetMaximumInactiveElements(uint32_t value) = 0;

    virtual T Get() = 0;                         ///< the element released last, or a new one
    virtual void Release(const T& element) = 0;  ///< ignored if the element isn't in use
    virtual void Clear() = 0;                    ///< destroys the inactive elements, keeps the active ones
    virtual void Populate(uint32_t size) = 0;    ///< creates elements until `size` are inactive
};

/// Base class of pools. It stores the elements; derived classes create and destroy them.
template <class T>
class BaseObjectPool : public IObjectPool<T> {
public:
    int32_t Count() const override { return count; }
    int32_t Active() const override { return Count() - Inactive(); }
    int32_t Inactive() const override { return static_cast<int32_t>(stack.size()); }
    uint32_t MaximumInactiveElements() const override { return maximumInactiveElements; }
    void SetMaximumInactiveElements(uint32_t value) override { maximumInactiveElements = value; }

    T Get() override;
    void Release(const T& element) override;
    void Clear() override;
    void Populate(uint32_t size) override;

    /// Elements in the order in which Get() returned them.
    const std::vector<T>& ObjectsInUse() const { return objectsInUse; }
    /// Visits the inactive elements, then those in use. Some of their objects may have been destroyed.
    template <class Visitor>
    void ForEach(Visitor visit) const {
        for (auto& element : stack) visit(element);
        for (auto& element : objectsInUse) visit(element);
    }

protected:
    virtual T CreateElement() = 0;
    /// Also called if the element's object was destroyed by other code. A Ref is null then.
    virtual void DestroyElement(const T& element) = 0;
    virtual void OnObjectTaken(const T& /*element*/) {}
    virtual void OnObjectReturned(const T& /*element*/) {}

private:
    static bool IsAlive(const T& element) {
        if constexpr (requires { element != nullptr; }) {
            return static_cast<bool>(element);
        } else {
            return true;
        }
    }
    /// Works even if the objects of the elements were destroyed.
    static bool IsSame(const T& a, const T& b) {
        if constexpr (requires { a.Held(); }) {
            return a.Held() == b.Held();
        } else {
            return a == b;
        }
    }

    std::vector<T> stack;
    std::vector<T> objectsInUse;
    int32_t count = 0;
    uint32_t maximumInactiveElements = 0;
};

template <class T>
T BaseObjectPool<T>::Get() {
    while (!stack.empty() && !IsAlive(stack.back())) {
        stack.pop_back();
        --count;
    }
    if (stack.empty()) {
        objectsInUse.push_back(CreateElement());
        ++count;
    } else {
        objectsInUse.push_back(std::move(stack.back()));
        stack.pop_back();
    }
    auto element = objectsInUse.back();
    OnObjectTaken(element);
    return element;
}

template <class T>
void BaseObjectPool<T>::Release(const T& given) {
    auto place = std::find_if(objectsInUse.begin(), objectsInUse.end(),
                              [&](auto& element) { return IsSame(element, given); });
    if (place == objectsInUse.end()) return;
    auto element = std::move(*place);
    objectsInUse.erase(place);
    auto hasRoom = maximumInactiveElements == 0 || stack.size() < maximumInactiveElements;
    if (hasRoom && IsAlive(element)) {
        stack.push_back(element);
        OnObjectReturned(element);
    } else {
        OnObjectReturned(element);
        DestroyElement(element);
        --count;
    }
}

template <class T>
void BaseObjectPool<T>::Clear() {
    while (!stack.empty()) {
        auto element = std::move(stack.back());
        stack.pop_back();
        DestroyElement(element);
    }
    count = 0;
}

template <class T>
void BaseObjectPool<T>::Populate(uint32_t size) {
    while (stack.size() < size) {
        stack.push_back(CreateElement());
        ++count;
    }
}

/// A pool that creates and destroys its elements by functions, which may be null. Without a creator, elements
/// are created by their default constructor.
template <class T>
class ObjectPool : public BaseObjectPool<T> {
public:
    using Creator = std::function<T()>;
    using Call = std::function<void(const T&)>;

    /// `resetter` is called for each released element, even if the pool is full and destroys the element
    /// right afterwards.
    ObjectPool(Creator creator, Call destructor, Call resetter = {}, uint32_t initialSize = 0)
        : elementCreator(std::move(creator)),
          elementDestructor(std::move(destructor)),
          elementResetter(std::move(resetter)) {
        BaseObjectPool<T>::Populate(initialSize);
    }
    ObjectPool(Creator creator, Call destructor, uint32_t initialSize)
        : ObjectPool(std::move(creator), std::move(destructor), {}, initialSize) {}

protected:
    T CreateElement() override { return elementCreator ? elementCreator() : CreatePlain(); }
    void DestroyElement(const T& element) override {
        if (elementDestructor) elementDestructor(element);
    }
    void OnObjectReturned(const T& element) override {
        if (elementResetter) elementResetter(element);
    }

private:
    static T CreatePlain() {
        if constexpr (requires { typename T::element_type; }) {
            if constexpr (std::is_default_constructible_v<typename T::element_type>) {
                return T(new typename T::element_type());
            }
        } else if constexpr (std::is_default_constructible_v<T> && !requires(T t) { t.Held(); }) {
            return T();
        }
        throw NotSupportedError("An element without a parameterless constructor needs a creator.");
    }

    Creator elementCreator;
    Call elementDestructor;
    Call elementResetter;
};

/// Base class of pools that return components of type T. `Pool` stores these components, or the scene objects
/// to which they belong.
template <class T, class Pool>
class PoolByComponent : public IObjectPool<Ref<T>> {
public:
    int32_t Count() const override { return pool.Count(); }
    int32_t Active() const override { return pool.Active(); }
    int32_t Inactive() const override { return pool.Inactive(); }
    uint32_t MaximumInactiveElements() const override { return pool.MaximumInactiveElements(); }
    void SetMaximumInactiveElements(uint32_t value) override { pool.SetMaximumInactiveElements(value); }
    void Clear() override { pool.Clear(); }
    void Populate(uint32_t size) override { pool.Populate(size); }

protected:
    explicit PoolByComponent(Pool pool) : pool(std::move(pool)) {}
    Pool pool;
};

/// A pool of components that are all on the same scene object.
template <class T>
class ComponentObjectPool : public PoolByComponent<T, ObjectPool<Ref<T>>> {
public:
    ComponentObjectPool()
        : ComponentObjectPool(
              World::Current().Create("ComponentObjectPool<" + TypeOf<T>().Name() + ">Root")) {}

    SceneObject* RootObject() const { return rootObject; }  ///< null after it was destroyed
    Ref<T> Get() override { return this->pool.Get(); }
    void Release(const Ref<T>& element) override { this->pool.Release(element); }

private:
    explicit ComponentObjectPool(Ref<SceneObject> root)
        : PoolByComponent<T, ObjectPool<Ref<T>>>({[root] { return Ref<T>(root->template Add<T>()); },
                                                  [](const Ref<T>& component) {
                                                      if (component) component->Destroy();
                                                  }}),
          rootObject(root) {}

    Ref<SceneObject> rootObject;
};

/// Functions that a TemplateObjectPool calls. Each may be null.
template <class T>
struct TemplatePoolCallbacks {
    using Call = std::function<void(const Ref<T>&)>;  ///< gets null if the element was destroyed
    Call objectCreated = {};
    Call willDestroyObject = {};
    Call objectTaken = {};
    Call objectReturned = {};
};

/// A pool of copies of a scene object. It doesn't activate or deactivate them; the callbacks can do this.
template <class T = SceneObject>
class TemplateObjectPool;

template <>
class TemplateObjectPool<SceneObject> : public BaseObjectPool<Ref<SceneObject>> {
public:
    using Callbacks = TemplatePoolCallbacks<SceneObject>;

    /// The template is a scene object, or the path of a resource. New copies become children of `parent`,
    /// unless it is null. With `applyTemplateScale`, they get the template's local scale.
    explicit TemplateObjectPool(SceneObject* original, SceneObject* parent = nullptr,
                                bool applyTemplateScale = false, Callbacks callbacks = {});
    explicit TemplateObjectPool(const std::string& templatePath, SceneObject* parent = nullptr,
                                bool applyTemplateScale = false, Callbacks callbacks = {});

    const Ref<SceneObject>& Template() const { return original; }

protected:
    Ref<SceneObject> CreateElement() override;
    void DestroyElement(const Ref<SceneObject>& element) override;
    void OnObjectTaken(const Ref<SceneObject>& element) override;
    void OnObjectReturned(const Ref<SceneObject>& element) override;

private:
    Ref<SceneObject> original;
    Ref<SceneObject> parent;
    bool applyScale;
    Callbacks callbacks;
};

/// A TemplateObjectPool that returns the T component of each copy, not its scene object. The template must
/// have this component.
template <class T>
class TemplateObjectPool : public PoolByComponent<T, TemplateObjectPool<SceneObject>> {
    using Objects = TemplateObjectPool<SceneObject>;

public:
    using Callbacks = TemplatePoolCallbacks<T>;

    explicit TemplateObjectPool(SceneObject* original, SceneObject* parent = nullptr,
                                bool applyTemplateScale = false, const Callbacks& callbacks = {})
        : TemplateObjectPool(Objects(original, parent, applyTemplateScale, OnObjects(callbacks))) {}
    explicit TemplateObjectPool(T* original, SceneObject* parent = nullptr, bool applyTemplateScale = false,
                                const Callbacks& callbacks = {})
        : TemplateObjectPool(original ? &original->Owner() : nullptr, parent, applyTemplateScale, callbacks) {
    }
    explicit TemplateObjectPool(const std::string& templatePath, SceneObject* parent = nullptr,
                                bool applyTemplateScale = false, const Callbacks& callbacks = {})
        : TemplateObjectPool(Objects(templatePath, parent, applyTemplateScale, OnObjects(callbacks))) {}

    Ref<T> Get() override { return ComponentOf(this->pool.Get()); }
    void Release(const Ref<T>& element) override {
        if (!element.Held()) return;
        for (auto& object : this->pool.ObjectsInUse()) {
            if (object.Held() == &element.Held()->Owner())
                return this->pool.Release(Ref<SceneObject>(object));
        }
    }

private:
    explicit TemplateObjectPool(Objects objects)
        : PoolByComponent<T, TemplateObjectPool<SceneObject>>(std::move(objects)) {
        if (ComponentOf(this->pool.Template())) return;
        Exceptions::Throw(ArgumentError(
            Format("TemplateObjectPool<{0}> requires component of {0} type attached to template. Validate ",
                   TypeOf<T>().Name())));
    }

    static Ref<T> ComponentOf(const Ref<SceneObject>& object) {
        return object ? object->template Find<T>() : nullptr;
    }
    static Objects::Callbacks OnObjects(const Callbacks& callbacks) {
        auto byComponent = [](auto& call) -> Objects::Callbacks::Call {
            if (!call) return nullptr;
            return [call](const Ref<SceneObject>& element) { call(ComponentOf(element)); };
        };
        return {byComponent(callbacks.objectCreated), byComponent(callbacks.willDestroyObject),
                byComponent(callbacks.objectTaken), byComponent(callbacks.objectReturned)};
    }
};

}  // namespace Veltrane
