#pragma once

#include <vector>

#include "platform/canvas/Canvases.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/core/Hold.h"

namespace platform {

class InputModule;

/// Sends the player's input to the objects on the canvases. The input comes from the InputModules on the same
/// object. If several event systems are enabled, only the one that was enabled first works, unless another
/// one has `takesOver` set.
class EventSystem : public Component {
public:
    static void Describe(TypeBuilder<EventSystem>& type);
    static EventSystem* Current();  ///< the event system that works now; null if none is enabled

    SceneObject* Selected() const { return selected; }
    void Select(SceneObject* object);  ///< deselects the object selected before; null: selects nothing
    bool IsPointerOver() const;        ///< whether the mouse or a finger is over a graphic that feels touches

    /// How far a pointer has to move before a drag begins, in pixels of a screen with 160 dots per inch.
    /// Screens with more dots need more pixels.
    float dragStart = 10;
    /// Replaces the other event systems while this one is enabled, for example for a page that covers the
    /// whole screen. Set it while the object is inactive: it is read when the component is enabled.
    bool takesOver = false;
    /// While a KeyHold is taken, keys only reach the text field that the player types into.
    static inline Holds keyHolds;

    /// Calls a method on all active components of the object that implement the interface Handler. Returns
    /// false if there are none. Exceptions of the components are logged.
    ///
    ///     EventSystem::Notify(*object, &ClickHandler::OnPointerClick, event);
    template <class Handler, class Result, class... Args, class... Given>
    static bool Notify(SceneObject& object, Result (Handler::*call)(Args...), Given&&... args);
    /// The nearest object, from the given one upwards, with an active component that implements the interface
    /// Handler. Null if there is none.
    template <class Handler>
    static SceneObject* HandlerOf(SceneObject* object);

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    /// Logs the exception that was caught. Call it in the catch block.
    static void LogFailure(Component& component);
    void LetGo();

    Ref<SceneObject> selected;
    Canvases* canvases = nullptr;  ///< the list to which this event system was added
};

/// Take this hold to handle the keys in place of the event system: to move the selection with the arrow keys,
/// and to press the selected control. See EventSystem::keyHolds.
class KeyHold : public Hold {
public:
    void Take() { Hold::Take(EventSystem::keyHolds); }
};

/// Base class for a source of input, for example StandardInput. Modules are components, so that a scene file
/// can choose which input its event system gets.
class InputModule : public Component {
public:
    virtual void Work(EventSystem& events) = 0;   ///< called once per frame: passes new input to the objects
    virtual void LetGo(EventSystem& events) = 0;  ///< ends all touches; none of them becomes a click
    virtual bool IsPointerOver() const { return false; }

    void OnDisable() override;
};

template <class Handler, class Result, class... Args, class... Given>
bool EventSystem::Notify(SceneObject& object, Result (Handler::*call)(Args...), Given&&... args) {
    bool isTaken = false;
    Ref<SceneObject> kept(&object);
    for (size_t i = 0; i < object.Components().size(); ++i) {
        Ref<Component> component = object.Components()[i];
        auto handler =
            component && component->IsActive() ? dynamic_cast<Handler*>(component.Held()) : nullptr;
        if (!handler) continue;
        isTaken = true;
        try {
            (handler->*call)(args...);
        } catch (...) {
            LogFailure(*component);
        }
    }
    return isTaken;
}

template <class Handler>
SceneObject* EventSystem::HandlerOf(SceneObject* object) {
    for (; object; object = object->Parent()) {
        for (auto& component : object->Components()) {
            if (component && component->IsActive() && dynamic_cast<Handler*>(component.Held())) return object;
        }
    }
    return nullptr;
}

}  // namespace platform
