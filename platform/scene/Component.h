#pragma once

#include <string>

#include "platform/core/Ref.h"
#include "platform/core/Routine.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

class SceneObject;
class World;

/// Which callbacks a component class overrides, found out when it is compiled.
struct ComponentCallbacks {
    bool start = false, step = false, frame = false, lateFrame = false;
    bool applicationPause = false, applicationFocus = false, applicationQuit = false;

    template <class T>
    static const ComponentCallbacks& Of();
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

    void Destroy();              ///< at the end of the frame
    void DestroyAfter(float seconds);
    void DestroyNow();

    /// In this order, each once per occasion. Creation comes with the object's first activity and may find the
    /// rest of a loaded scene there, but not yet created.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}      ///< once, before its first step or frame
    virtual void OnStep() {}       ///< per physics step
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}  ///< after all routines and delayed calls of the frame
    virtual void OnDisable() {}
    virtual void OnDestroy() {}    ///< only for one that was created

    virtual void OnApplicationPause(bool /*isPaused*/) {}
    virtual void OnApplicationFocus(bool /*hasFocus*/) {}
    virtual void OnApplicationQuit() {}

    /// Runs a sequence for as long as the object stays active. Refused, with a logged error, on an inactive
    /// object. Returns the same routine, to stop it or to wait for it.
    Routine StartRoutine(Routine routine);
    void StopRoutine(const Routine& routine);
    void StopAllRoutines();

    /// Calls a described parameterless method after so many scaled seconds, then again and again when asked.
    /// Goes on while the component is disabled or its object inactive.
    void CallLater(std::string method, float seconds, float repeatEvery = 0);
    void CancelCalls(std::string_view method);
    void CancelCalls();
    bool HasPendingCall(std::string_view method) const;

private:
    friend class SceneObject;
    friend class World;
    friend class FrameLists;

    SceneObject* owner = nullptr;
    const Type* type = nullptr;
    const ComponentCallbacks* callbacks = nullptr;
    RoutineOwner routines;
    bool isEnabled = true;
    bool isCreated = false;
    bool isRunning = false;  ///< between OnEnable and OnDisable
    bool isStarted = false;
};

template <class T>
const ComponentCallbacks& ComponentCallbacks::Of() {
    using Plain = void (Component::*)();
    using WithFlag = void (Component::*)(bool);
    static constexpr ComponentCallbacks callbacks{
        !std::is_same_v<decltype(&T::OnStart), Plain>,
        !std::is_same_v<decltype(&T::OnStep), Plain>,
        !std::is_same_v<decltype(&T::OnFrame), Plain>,
        !std::is_same_v<decltype(&T::OnLateFrame), Plain>,
        !std::is_same_v<decltype(&T::OnApplicationPause), WithFlag>,
        !std::is_same_v<decltype(&T::OnApplicationFocus), WithFlag>,
        !std::is_same_v<decltype(&T::OnApplicationQuit), Plain>,
    };
    return callbacks;
}

/// Registers a component class, so that scenes, copies and configuration can make one by its type.
template <class T, class... Parents>
void AddComponent(TypeRegistry& types, std::string fullName) {
    types.Add<T, Parents...>(std::move(fullName));
    TypeBuilder<T>(TypeStorage<T>::Get()).With(&ComponentCallbacks::Of<T>());
}

}  // namespace platform
