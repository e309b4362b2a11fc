#include "sdk/events/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Events {

TypeSource RegisterEventAction, RegisterEvent, RegisterEventParameterComponent;

void RegisterEventTypes(TypeRegistry& types) {
    AddTypes(types, "Core", {RegisterEventAction, RegisterEvent, RegisterEventParameterComponent});
}

}  // namespace Veltrane::Events
