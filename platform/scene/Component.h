#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>

#include "platform/core/Ref.h"
#include "platform/core/Routine.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

class Component;
class SceneObject;
class World;

/// How an object has moved, for Component::OnMoved().
enum class Movement : uint8_t {
    Pose,            ///< moved, turned or scaled within its parent
    Order,           ///< has another place among its siblings
    Leaving,         ///< is about to get another parent
    Arrived,         ///< has got another parent and kept its local pose, or was made by World::Copy()
    ArrivedUnmoved,  ///< has got another parent and kept its pose in the world
};

/// Which callbacks a component class overrides. The world doesn't call the others.
struct ComponentCallbacks {
    bool start = false, step = false, frame = false, lateFrame = false;
    bool applicationPause = false, applicationFocus = false, applicationQuit = false;
    bool moved = false;

    template <class T>
    static constexpr ComponentCallbacks Of();
};

/// What the world needs to know about a component class. Of() derives it from the class at compile time.
struct ComponentClass {
    const Type& type;
    Component* (*create)();  ///< null for an abstract class
    ComponentCallbacks callbacks;

    template <class T>
    static const ComponentClass& Of();
};

/// Base class for the behaviour of scene objects. Override the callbacks you need, as public functions. Scene
/// files can set the fields that Describe() lists, and copies of an object get the same values. The fields
/// are set before OnCreate() runs.
class Component : public Object {
public:
    Component() = default;
    ~Component() override;

    /// The object that has this component. Don't call this in the constructor: the owner is set later.
    SceneObject& Owner() const { return *owner; }
    platform::World& World() const;
    template <class T>
    T* Find() const;  ///< the first component of class T on the same object, or null

    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled);
    bool IsActive() const;  ///< enabled, on an object that is active in the hierarchy

    void Destroy();                    ///< takes effect at the end of the frame
    void DestroyAfter(float seconds);  ///< in scaled time, which stops while the game is paused
    void DestroyNow();

    /// Called once, when the object becomes active for the first time, even if the component is disabled. In
    /// a loaded scene, all other objects and components exist by then, but their OnCreate() may not have run.
    virtual void OnCreate() {}
    virtual void OnEnable() {}  ///< each time when IsActive() becomes true
    virtual void OnStart() {}   ///< once, before the first OnStep() or OnFrame()
    virtual void OnStep() {}    ///< before each physics step
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}  ///< after all routines and delayed calls of the frame
    virtual void OnDisable() {}    ///< each time when IsActive() becomes false, also before OnDestroy()
    virtual void OnDestroy() {}    ///< only if OnCreate() has run

    /// Events of the application; only active components receive them.
    virtual void OnApplicationPause(bool /*isPaused*/) {}
    virtual void OnApplicationFocus(bool /*hasFocus*/) {}
    virtual void OnApplicationQuit() {}

    /// Called immediately when the component's object or an object below it moves in one of the ways that
    /// Movement lists, even while the component is inactive. If several components override OnMoved(), only
    /// the nearest is called: the one on the moved object itself, or else on its closest parent.
    virtual void OnMoved(SceneObject& /*object*/, Movement /*movement*/) {}

    /// Starts a routine, which is stopped when the object becomes inactive, but not when the component is
    /// disabled. On an inactive object it logs an error and doesn't start. Returns the same routine, to stop
    /// it or to wait for it.
    Routine StartRoutine(Routine routine);
    void StopRoutine(const Routine& routine);
    void StopAllRoutines();

    /// Calls a method after `seconds` of scaled time, which stops while the game is paused, but never in the
    /// same frame. Describe() has to list the method, which can't have parameters. If `repeatEvery` is above
    /// 0, the call is then repeated every `repeatEvery` seconds, at most once per frame. Calls also happen
    /// while the component is disabled or its object inactive.
    void CallLater(std::string_view method, float seconds, float repeatEvery = 0);
    void CancelCalls(std::string_view method);
    bool HasPendingCall(std::string_view method) const;

    /// Calls the method of this name that accepts the arguments. If there is none, calls the method of this
    /// name without parameters. Returns false if Describe() lists neither.
    bool CallByName(std::string_view method, std::span<const Value> arguments);
    bool CallByName(std::string_view method, const Value& value);  ///< a null Value stands for no argument

private:
    friend class SceneObject;
    friend class World;
    friend class FrameCallbacks;
    friend class ComponentList;
    friend class DelayedCalls;
    friend class Destruction;
    friend class AuthoredCalls;
    friend class SceneReader;
    friend class ObjectCopier;

    enum class Stage : uint8_t { New, Creating, Created, Ending };

    const platform::Type& Type() const { return kind->type; }
    /// The address of the object as its actual class, not as a Component. Pass it together with Type() to
    /// functions that take a Type and a void pointer.
    void* Described() { return dynamic_cast<void*>(this); }
    Value Invoke(const Method& method, std::span<const Value> arguments);

    /// Calls OnCreate(), OnEnable() or OnDisable() if the object's activity or `isEnabled` has changed.
    void UpdateActivity();

    Ref<SceneObject> owner;
    const ComponentClass* kind = nullptr;
    RoutineOwner routines;
    /// Index of the component in each list of FrameCallbacks; ~0 if it isn't in that list.
    std::array<uint32_t, 4> slots{~0u, ~0u, ~0u, ~0u};
    Stage stage = Stage::New;
    bool isEnabled = true;
    bool isRunning = false;  ///< between OnEnable and OnDisable
    bool isStarted = false;
};

template <class T>
constexpr ComponentCallbacks ComponentCallbacks::Of() {
    using Plain = void (Component::*)();
    using WithFlag = void (Component::*)(bool);
    return {
        !std::is_same_v<decltype(&T::OnStart), Plain>,
        !std::is_same_v<decltype(&T::OnStep), Plain>,
        !std::is_same_v<decltype(&T::OnFrame), Plain>,
        !std::is_same_v<decltype(&T::OnLateFrame), Plain>,
        !std::is_same_v<decltype(&T::OnApplicationPause), WithFlag>,
        !std::is_same_v<decltype(&T::OnApplicationFocus), WithFlag>,
        !std::is_same_v<decltype(&T::OnApplicationQuit), Plain>,
        !std::is_same_v<decltype(&T::OnMoved), void (Component::*)(SceneObject&, Movement)>,
    };
}

template <class T>
const ComponentClass& ComponentClass::Of() {
    static const ComponentClass kind{
        TypeOf<T>(),
        [] {
            if constexpr (std::is_default_constructible_v<T>) {
                return +[]() -> Component* { return new T(); };
            } else {
                return nullptr;
            }
        }(),
        ComponentCallbacks::Of<T>(),
    };
    return kind;
}

/// Registers a component class, so that scene files and SceneObject::Add(type) can create it. `Parents` are
/// its interfaces, and its base class if that has described fields or methods.
template <class T, class... Parents>
void AddComponent(TypeRegistry& types, std::string fullName) {
    types.Add<T, Parents...>(std::move(fullName));
    TypeBuilder<T>(TypeStorage<T>::Get()).With(&ComponentClass::Of<T>());
}

}  // namespace platform
