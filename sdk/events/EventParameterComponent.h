#pragma once

#include "platform/scene/Component.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Events {

/// Base class for components that hold the argument of an event's action. Derive a class that has the data as
/// fields. The action then calls the method that takes a Ref to the derived class.
class EventParameterComponent : public Component {
public:
    static void Describe(TypeBuilder<EventParameterComponent>& type);

    Ref<Object> eventHost;  ///< for the editor only
};

}  // namespace Veltrane::Events
