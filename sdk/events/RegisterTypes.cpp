#include "sdk/events/RegisterTypes.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/events/Event.h"

namespace Veltrane::Events {

void RegisterEventTypes(TypeRegistry& types) {
    types.InAssembly("Core");
    types.Add<ParameterType>("Veltrane.Events.ParameterType");
    types.Add<ActionType>("Veltrane.Events.ActionType");
    types.Add<EventActionParameters>("Veltrane.Events.EventActionParameters");
    types.Add<EventAction<>>("Veltrane.Events.EventAction");
    types.Add<Event<>>("Veltrane.Events.Event");
    AddComponent<EventParameterComponent>(types, "Veltrane.Events.EventParameterComponent");
}

}  // namespace Veltrane::Events
