#pragma once

#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Events {

/// Base class for components that hold the argument of an event's action. Derive a class with the data as
/// fields, and give the action's target method a parameter of the type Ref<YourClass>.
class EventParameterComponent : public Component {
public:
    static void Describe(TypeBuilder<EventParameterComponent>& type);

    Ref<Object> eventHost;  ///< for the editor only
};

}  // namespace Veltrane::Events
