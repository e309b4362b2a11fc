#include "sdk/events/EventParameterComponent.h"

#include "platform/core/TypeRegistry.h"

namespace Veltrane::Events {

void RegisterEventParameterComponent(TypeRegistry& types) {
    AddComponent<EventParameterComponent>(types, "Veltrane.Events.EventParameterComponent");
}

}  // namespace Veltrane::Events
