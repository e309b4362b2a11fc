#pragma once

#include <vector>

#include "sdk/events/EventAction.h"

namespace Veltrane::Events {

/// A list of method calls that a designer sets up, for example for a click on a button. The component that
/// owns the event calls Initialize() once, before the first Execute():
///
///     Events::Event<> clicked;
///     Events::Event<float> valueChanged;
///     ...
///     valueChanged.Initialize();
///     valueChanged.Execute(0.5f);
///
/// If an action throws, the actions after it don't run, and Execute() passes the exception on.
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
        for (auto& action : std::vector(actions)) action.Execute();  // a copy: the call may change `actions`
    }
};

/// An event with a value, for example the new position of a slider. An action whose parameterType is
/// EventDefined passes this value to its method.
template <class T>
class Event<T> : public Event<> {
public:
    static void Describe(TypeBuilder<Event>& type) { type.Field("actions", &Event::actions); }

    std::vector<EventAction<T>> genericActions;  ///< copies of `actions` that can take the value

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
