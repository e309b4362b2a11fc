#include "sdk/events/Event.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Events {

void RegisterEvent(TypeRegistry& types) {
    types.Add<EventAction<>>("Veltrane.Events.EventAction");
    types.Add<Event<>>("Veltrane.Events.Event");
}

}  // namespace Veltrane::Events
