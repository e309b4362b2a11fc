#include "game/monetisation/EventSystemController.h"

#include "game/monetisation/ApplicationPauseHelper.h"
#include "sdk/host/InputService.h"

namespace Game {

void EventSystemController::Describe(TypeBuilder<EventSystemController>& type) {
    type.Field<&EventSystemController::EventSystemStateChanged>()
        .Field<&EventSystemController::checkPointerFlag>()
        .Method("SetEventSystem", &EventSystemController::SetEventSystem);
}

/// Uses the game's own EventSystem, never the one of a page that covers the game.
EventSystemController* EventSystemController::Instance() {
    if (!*instance) {
        auto events = Core::Input ? Core::Input->EventSystem() : nullptr;
        if (events) instance = events->Owner().Add<EventSystemController>();
    }
    return instance->Get();
}

void EventSystemController::OnCreate() {
    instance = this;
    ApplicationPauseHelper::ApplicationPausedEvent.Add(this, [this](bool isPaused) {
        if (!isPaused) SetEventSystem(true);
    });
}

void EventSystemController::SetEventSystem(bool state) {
    if (std::exchange(eventState, state) == static_cast<int32_t>(state)) return;
    for (auto module : Owner().FindAll<InputModule>()) module->SetEnabled(state);
    EventSystemStateChanged.Run(Value(state));
}

bool EventSystemController::IsPointerOverUi() const {
    auto events = Find<EventSystem>();
    return events && events->IsPointerOver();
}

void RegisterEventSystemController(TypeRegistry& types) {
    AddComponent<EventSystemController>(types, "Game.EventSystemController");
}

}  // namespace Game
