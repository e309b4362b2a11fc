/*
 * Keeps the selected object and lets one event system at a time drive its input modules. The
 * enabled ones share a list in Canvases, whose first entry is the current one; the others stay
 * idle in OnFrame() until they move to the front. Losing that place or being disabled ends the
 * touches of the modules.
 */
#include "platform/canvas/EventSystem.h"

#include <algorithm>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

void EventSystem::Describe(TypeBuilder<EventSystem>& type) {
    type.Field<&EventSystem::dragStart>().Field<&EventSystem::takesOver>();
}

EventSystem* EventSystem::Current() {
    auto& enabled = Canvases::Current().eventSystems;
    return enabled.empty() ? nullptr : enabled.front();
}

void EventSystem::Select(SceneObject* object) {
    object = Living(object);
    Ref<SceneObject> before = selected;
    if (before.Get() == object) return;
    // Set before the handlers run, so that they see the new selection. OnDeselect() may itself
    // select something else, and the check below then skips OnSelect() for the outdated object.
    selected = object;
    if (before) Notify(*before, &SelectionHandler::OnDeselect);
    if (object && selected.Get() == object) Notify(*object, &SelectionHandler::OnSelect);
}

bool EventSystem::IsPointerOver() const {
    auto modules = Owner().FindAll<InputModule>();
    return std::ranges::any_of(modules,
                               [](auto module) { return module->IsActive() && module->IsPointerOver(); });
}

void EventSystem::OnEnable() {
    canvases = &Canvases::Current();
    auto& all = canvases->eventSystems;
    // Must be read before the insertion, which can make this event system the current one.
    Ref<EventSystem> before = Current();
    all.insert(takesOver ? all.begin() : all.end(), this);
    if (takesOver && before) before->LetGo();
}

void EventSystem::OnDisable() {
    // Leaves the list first, so that Current() no longer returns this event system while touches
    // end and the selection is cleared.
    std::erase(canvases->eventSystems, this);
    LetGo();
    Select(nullptr);
}

/// Ends all touches of the input modules.
void EventSystem::LetGo() {
    for (auto module : Owner().FindAll<InputModule>()) module->LetGo(*this);
}

void EventSystem::OnFrame() {
    if (Current() != this) return;
    // By index, because a module may add or remove components.
    for (size_t i = 0; i < Owner().Components().size(); ++i) {
        auto module = dynamic_cast<InputModule*>(Owner().Components()[i].Get());
        if (module && module->IsActive()) module->Work(*this);
    }
}

void EventSystem::LogFailure(Component& component) {
    EngineLog::CaughtError("An event was not handled: ", &component);
}

// A disabled module gets no more Work() calls from OnFrame(), so its touches are ended here.
void InputModule::OnDisable() {
    if (auto events = Find<EventSystem>()) LetGo(*events);
}

void RegisterEventSystem(TypeRegistry& types) {
    AddComponent<EventSystem>(types, "Platform.EventSystem");
    AddComponent<InputModule>(types, "Platform.InputModule");
}

}  // namespace platform
