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

/// What happened to where an object is.
enum class Movement : uint8_t {
    Pose,            ///< moved, turned or scaled within its parent
    Order,           ///< among its siblings
    Leaving,         ///< is about to get another parent
    Arrived,         ///< has got it; the local pose is as before
    ArrivedUnmoved,  ///< has got it; the pose in the world is as before
};

/// Which callbacks a component class overrides.
struct ComponentCallbacks {
    bool start = false, step = false, frame = false, lateFrame = false;
    bool applicationPause = false, applicationFocus = false, applicationQuit = false;
    bool moved = false;

    template <class T>
    static constexpr ComponentCallbacks Of();
};

/// What the world knows of a component class, found out when it is compiled.
struct ComponentClass {
    const Type& type;
    Component* (*create)();  ///< none for an abstract class
    ComponentCallbacks callbacks;

    template <class T>
    static const ComponentClass& Of();
};

/// A piece of behaviour on a scene object. Override the callbacks you need, publicly: only those are called.
/// Its described fields are what a scene file sets and a copy takes along; they are set before OnCreate().
class Component : public Object {
public:
    Component() = default;
    ~Component() override;

    SceneObject& Owner() const { return *owner; }  ///< not yet in the constructor
    platform::World& World() const;
    template <class T>
    T* Find() const;  ///< beside this one, on the same object

    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled);
    bool IsActive() const;  ///< enabled, on an object that is active in the hierarchy

    void Destroy();  ///< at the end of the frame
    void DestroyAfter(float seconds);
    void DestroyNow();

    /// In this order, each once per occasion. Creation comes with the object's first activity and may find
    /// the rest of a loaded scene there, but not yet created.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}  ///< once, before its first step or frame
    virtual void OnStep() {}   ///< per physics step
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}  ///< after all routines and delayed calls of the frame
    virtual void OnDisable() {}
    virtual void OnDestroy() {}  ///< only for one that was created

    /// Only while it is active.
    virtual void OnApplicationPause(bool /*isPaused*/) {}
    virtual void OnApplicationFocus(bool /*hasFocus*/) {}
    virtual void OnApplicationQuit() {}

    /// Told within the call that changed it, active or not: of its object and of those below it that have no
    /// nearer component to tell.
    virtual void OnMoved(SceneObject& /*object*/, Movement /*movement*/) {}

    /// Runs a sequence for as long as the object stays active. Refused, with a logged error, on an inactive
    /// object. Returns the same routine, to stop it or to wait for it.
    Routine StartRoutine(Routine routine);
    void StopRoutine(const Routine& routine);
    void StopAllRoutines();

    /// Calls a described parameterless method after so many scaled seconds, in the next frame at the
    /// earliest, then again and again when asked, at most once per frame. Goes on while the component is
    /// disabled or its object inactive.
    void CallLater(std::string_view method, float seconds, float repeatEvery = 0);
    void CancelCalls(std::string_view method);
    bool HasPendingCall(std::string_view method) const;

    /// Calls a described method: with the arguments, when it takes them. False when there is none of either
    /// kind.
    bool CallByName(std::string_view method, std::span<const Value> arguments);
    bool CallByName(std::string_view method, const Value& value);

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
    void* Described() { return dynamic_cast<void*>(this); }  ///< as an object of its Type()
    Value Invoke(const Method& method, std::span<const Value> arguments);

    void Settle();  ///< makes it what its object's activity and its own enabling ask for

    Ref<SceneObject> owner;
    const ComponentClass* kind = nullptr;
    RoutineOwner routines;
    std::array<uint32_t, 4> slots{~0u, ~0u, ~0u, ~0u};  ///< in each list of the FrameCallbacks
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

/// Registers a component class, so that scenes, copies and configuration can make one by its type. Its
/// parents are its base class, when that has described fields or methods, and its interfaces.
template <class T, class... Parents>
void AddComponent(TypeRegistry& types, std::string fullName) {
    types.Add<T, Parents...>(std::move(fullName));
    TypeBuilder<T>(TypeStorage<T>::Get()).With(&ComponentClass::Of<T>());
}

}  // namespace platform
