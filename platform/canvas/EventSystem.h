#pragma once

#include <vector>

#include "platform/canvas/Canvases.h"
#include "platform/canvas/PointerEvent.h"

namespace platform {

class InputModule;

/// Brings what the player does to the objects on the canvases. Its input modules, components of the same
/// object, say what that is; each can be switched off alone, the event system with all of them. Of several
/// the one that was enabled first works, unless one takes over.
class EventSystem : public Component {
public:
    static void Describe(TypeBuilder<EventSystem>& type);
    static EventSystem* Current();  ///< none while none is active

    SceneObject* Selected() const { return selected; }
    void Select(SceneObject* object);  ///< none deselects
    bool IsPointerOver() const;        ///< whether the mouse or a finger is over something that feels it

    /// Pixels on a screen of 160 dots per inch.
    float dragStart = 10;
    /// Works before all others as soon as it is enabled: for what covers everything.
    bool takesOver = false;

    /// Calls the active components of the object that are Handlers; false without any. What one throws is
    /// logged.
    ///
    ///     EventSystem::Tell(*object, &ClickHandler::OnPointerClick, event);
    template <class Handler, class Result, class... Args, class... Given>
    static bool Tell(SceneObject& object, Result (Handler::*call)(Args...), Given&&... args);
    /// The object itself or the nearest upward with an active Handler; may be none.
    template <class Handler>
    static SceneObject* HandlerOf(SceneObject* object);

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    static void LogFailure(Component& component);  ///< inside a catch block
    void LetGo();

    Ref<SceneObject> selected;
    Canvases* canvases = nullptr;  ///< that it has entered
};

/// One source of events. Its settings are components, so scenes choose what they listen to.
class InputModule : public Component {
public:
    virtual void Work(EventSystem& events) = 0;   ///< once per frame
    virtual void LetGo(EventSystem& events) = 0;  ///< ends what is going on, without clicks
    virtual bool IsPointerOver() const { return false; }

    void OnDisable() override;
};

template <class Handler, class Result, class... Args, class... Given>
bool EventSystem::Tell(SceneObject& object, Result (Handler::*call)(Args...), Given&&... args) {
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
