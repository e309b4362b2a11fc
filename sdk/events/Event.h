#pragma once

#include <vector>

#include "sdk/events/EventAction.h"

namespace Veltrane::Events {

/// What a designer lets a component do on some occasion, as a list of calls instead of code. Its owner
/// initializes it once before the first use:
///
///     Events::Event<> clicked;
///     Events::Event<float> valueChanged;
///     ...
///     valueChanged.Initialize();
///     valueChanged.Execute(0.5f);
///
/// An action that throws ends the execution, and the error reaches the caller.
template <class TAction>
class EventBase {
public:
    virtual ~EventBase() = default;

    std::vector<TAction> actions;

    virtual void Initialize() {
        for (auto& action : actions) action.Initialize();
    }
};

template <class... Carried>
class Event;

template <>
class Event<> : public EventBase<EventAction<>> {
public:
    static void Describe(TypeBuilder<Event>& type) { type.Field("actions", &Event::actions); }

    void Execute() const {
        for (auto& action : std::vector(actions)) action.Execute();  // a call may change the event
    }
};

/// Its actions are stored as those of a plain event. When it is executed with a value, copies run that can
/// take it.
template <class T>
class Event<T> : public Event<> {
public:
    static void Describe(TypeBuilder<Event>& type) { type.Field("actions", &Event::actions); }

    std::vector<EventAction<T>> genericActions;

    void Initialize() override {
        genericActions = std::vector<EventAction<T>>(actions.begin(), actions.end());
        for (auto& action : genericActions) action.Initialize();
    }

    using Event<>::Execute;
    void Execute(const T& parameter) const {
        for (auto action : std::vector(genericActions)) action.Execute(parameter);
    }
};

}  // namespace Veltrane::Events
